#include "services/gameserver/tables.h"

#include "services/gameserver/names.h"

#include <iterator>
#include <map>

namespace tess {

namespace {

// The steps that bring an older file up to date. The file stores how many steps it has run. Add new steps at the end, and
// never change a released one.
constexpr Sql steps[] = {R"(
    CREATE TABLE accounts (
        id INTEGER PRIMARY KEY AUTOINCREMENT,
        uid TEXT NOT NULL UNIQUE,
        secret TEXT NOT NULL,                   -- its digest
        name TEXT NOT NULL DEFAULT '',
        plainName TEXT NOT NULL DEFAULT '',     -- alike for names that look alike
        money INTEGER NOT NULL DEFAULT 500 CHECK (money BETWEEN 0 AND 2147483647),
        level INTEGER NOT NULL DEFAULT 0,
        frags INTEGER NOT NULL DEFAULT 0,
        deaths INTEGER NOT NULL DEFAULT 0,
        glory INTEGER NOT NULL DEFAULT 100,
        character INTEGER NOT NULL DEFAULT 0,
        banned INTEGER NOT NULL DEFAULT 0,
        registered INTEGER NOT NULL,            -- times are Unix seconds
        seen INTEGER NOT NULL
    ) STRICT;
    CREATE UNIQUE INDEX names ON accounts (plainName) WHERE plainName <> '';

    CREATE TABLE sessions (
        account INTEGER NOT NULL REFERENCES accounts,
        token TEXT NOT NULL                     -- its digest
    ) STRICT;
    CREATE INDEX sessionsOfAccount ON sessions (account);

    CREATE TABLE owned (
        account INTEGER NOT NULL REFERENCES accounts,
        kind TEXT NOT NULL,
        number INTEGER NOT NULL,
        value INTEGER NOT NULL CHECK (value BETWEEN 0 AND 2147483647),
        PRIMARY KEY (account, kind, number)
    ) STRICT, WITHOUT ROWID;

    CREATE TABLE claims (                       -- what the game says it has earned, on the last day that it did
        account INTEGER NOT NULL REFERENCES accounts,
        what TEXT NOT NULL,
        day INTEGER NOT NULL,
        amount INTEGER NOT NULL,
        PRIMARY KEY (account, what)
    ) STRICT, WITHOUT ROWID;

    CREATE TABLE answers (                      -- for requests that come again
        account INTEGER NOT NULL REFERENCES accounts,
        key TEXT NOT NULL,
        signature TEXT NOT NULL,
        answer TEXT NOT NULL,
        time INTEGER NOT NULL,
        PRIMARY KEY (account, key)
    ) STRICT, WITHOUT ROWID;
    CREATE INDEX answersByTime ON answers (time);
    PRAGMA user_version = 1;
)",
                         R"(
    ALTER TABLE accounts ADD COLUMN experience INTEGER NOT NULL DEFAULT 0;
    ALTER TABLE accounts ADD COLUMN gloryOpened INTEGER NOT NULL DEFAULT 0;
    ALTER TABLE accounts ADD COLUMN vipEnd INTEGER NOT NULL DEFAULT 0;
    ALTER TABLE accounts ADD COLUMN payments INTEGER NOT NULL DEFAULT 0;
    ALTER TABLE accounts ADD COLUMN quickSlots TEXT NOT NULL DEFAULT '';
    INSERT OR IGNORE INTO owned (account, kind, number, value) SELECT id, 'k', 0, 1 FROM accounts;
    PRAGMA user_version = 2;
)",
                         R"(
    ALTER TABLE answers RENAME TO olderAnswers;
    DROP INDEX answersByTime;
    CREATE TABLE answers (                      -- the newest ones of each account, for requests that come again
        id INTEGER PRIMARY KEY,
        account INTEGER NOT NULL REFERENCES accounts,
        key TEXT NOT NULL,
        signature TEXT NOT NULL,
        answer TEXT NOT NULL
    ) STRICT;
    INSERT INTO answers (account, key, signature, answer)
        SELECT account, key, signature, answer FROM olderAnswers ORDER BY time;
    DROP TABLE olderAnswers;
    CREATE UNIQUE INDEX answersByKey ON answers (account, key);
    CREATE INDEX answersOfAccount ON answers (account);
    PRAGMA user_version = 3;
)",
                         R"(
    CREATE TABLE payments (                     -- with real money, booked
        receipt TEXT PRIMARY KEY,               -- the number that the payment service gave the order
        account INTEGER NOT NULL REFERENCES accounts,
        product TEXT NOT NULL,
        seen INTEGER NOT NULL DEFAULT 0         -- by the player
    ) STRICT, WITHOUT ROWID;
    CREATE INDEX paymentsOfAccount ON payments (account);
    CREATE TABLE trialOrders (                  -- of the service that charges nobody
        id INTEGER PRIMARY KEY AUTOINCREMENT,
        account INTEGER NOT NULL REFERENCES accounts,
        product TEXT NOT NULL,
        paidAt INTEGER NOT NULL
    ) STRICT;
    CREATE INDEX trialOrdersOfAccount ON trialOrders (account);
    PRAGMA user_version = 4;
)",
                         R"(
    ALTER TABLE accounts ADD COLUMN bonusDay INTEGER NOT NULL DEFAULT 0;
    ALTER TABLE accounts ADD COLUMN bonuses INTEGER NOT NULL DEFAULT 0;
    PRAGMA user_version = 5;
)",
                         R"(
    ALTER TABLE accounts ADD COLUMN moderType INTEGER NOT NULL DEFAULT 0;    -- above 0: may kick and ban
    CREATE INDEX accountsByExperience ON accounts (experience);
    CREATE TABLE friendships (
        asker INTEGER NOT NULL REFERENCES accounts,
        asked INTEGER NOT NULL REFERENCES accounts,
        accepted INTEGER NOT NULL DEFAULT 0,
        PRIMARY KEY (asker, asked)
    ) STRICT, WITHOUT ROWID;
    CREATE INDEX friendshipsOfAsked ON friendships (asked);

    CREATE TABLE clans (
        id INTEGER PRIMARY KEY AUTOINCREMENT,
        name TEXT NOT NULL,
        tag TEXT NOT NULL,
        plainTag TEXT NOT NULL UNIQUE,          -- alike for tags that look alike
        owner INTEGER NOT NULL REFERENCES accounts,
        home TEXT NOT NULL DEFAULT ''           -- its page in the web
    ) STRICT;
    CREATE TABLE clanMembers (
        account INTEGER PRIMARY KEY REFERENCES accounts,
        clan INTEGER NOT NULL REFERENCES clans ON DELETE CASCADE,
        joined INTEGER NOT NULL                 -- when
    ) STRICT;
    CREATE INDEX membersOfClan ON clanMembers (clan);
    CREATE TABLE clanOrders (                   -- who wants to join
        account INTEGER NOT NULL REFERENCES accounts,
        clan INTEGER NOT NULL REFERENCES clans ON DELETE CASCADE,
        PRIMARY KEY (account, clan)
    ) STRICT, WITHOUT ROWID;
    CREATE INDEX ordersOfClan ON clanOrders (clan);
    CREATE TABLE clanDays (                     -- what its members have done on that day
        clan INTEGER NOT NULL REFERENCES clans ON DELETE CASCADE,
        day INTEGER NOT NULL,
        frags INTEGER NOT NULL DEFAULT 0,
        deaths INTEGER NOT NULL DEFAULT 0,
        wins INTEGER NOT NULL DEFAULT 0,
        losses INTEGER NOT NULL DEFAULT 0,
        PRIMARY KEY (clan, day)
    ) STRICT, WITHOUT ROWID;
    CREATE TABLE clanWars (                     -- how a war has ended, as members tell it
        first INTEGER NOT NULL REFERENCES clans ON DELETE CASCADE,
        second INTEGER NOT NULL REFERENCES clans ON DELETE CASCADE,
        firstScore INTEGER NOT NULL,
        secondScore INTEGER NOT NULL,
        toldBy INTEGER NOT NULL,                -- a clan; 0 once both have told the same
        time INTEGER NOT NULL
    ) STRICT;
    PRAGMA user_version = 6;
)",
                         R"(
    CREATE TABLE tasks (
        account INTEGER NOT NULL REFERENCES accounts,
        task INTEGER NOT NULL,
        score INTEGER NOT NULL,                 -- above 0: paid; of a day's task a bit for each part
        progress TEXT NOT NULL,                 -- "7;0;1"
        time INTEGER NOT NULL,                  -- of the last payment
        PRIMARY KEY (account, task)
    ) STRICT, WITHOUT ROWID;
    ALTER TABLE accounts ADD COLUMN socialMissions INTEGER NOT NULL DEFAULT 0;
    ALTER TABLE accounts ADD COLUMN socialReward INTEGER NOT NULL DEFAULT 0;
    ALTER TABLE accounts ADD COLUMN viralState INTEGER NOT NULL DEFAULT 0;
    PRAGMA user_version = 7;
)",
                         R"(
    ALTER TABLE clans ADD COLUMN plainName TEXT NOT NULL DEFAULT '';    -- alike for names that look alike
    CREATE INDEX clansByLook ON clans (plainName, plainTag);
    PRAGMA user_version = 8;
)",
                         R"(
    CREATE INDEX accountsByFrags ON accounts (frags);
    ALTER TABLE clans ADD COLUMN allWins INTEGER NOT NULL DEFAULT 0;    -- of all its days, which two triggers add up
    ALTER TABLE clans ADD COLUMN allFrags INTEGER NOT NULL DEFAULT 0;
    UPDATE clans SET (allWins, allFrags) = (SELECT total(wins), total(frags) FROM clanDays WHERE clan = id);
    CREATE INDEX clansByRank ON clans (allWins DESC, allFrags DESC, id);
    CREATE TRIGGER clanDayBegins AFTER INSERT ON clanDays BEGIN
        UPDATE clans SET allWins = allWins + new.wins, allFrags = allFrags + new.frags WHERE id = new.clan;
    END;
    CREATE TRIGGER clanDayGoesOn AFTER UPDATE ON clanDays BEGIN
        UPDATE clans SET allWins = allWins + new.wins - old.wins, allFrags = allFrags + new.frags - old.frags WHERE id = new.clan;
    END;
    PRAGMA user_version = 9;
)",
                         R"(
    CREATE TABLE playTimes (                    -- what may still be reported as played, by kind of report
        account INTEGER NOT NULL REFERENCES accounts,
        what TEXT NOT NULL,
        fullAt INTEGER NOT NULL,                -- when the allowance is full again
        PRIMARY KEY (account, what)
    ) STRICT, WITHOUT ROWID;
    ALTER TABLE accounts ADD COLUMN bonusOpen INTEGER NOT NULL DEFAULT 0;    -- the day of a login bonus that wasn't taken yet
    DROP TABLE clanWars;
    CREATE TABLE clanWars (                     -- how a war has ended, as members tell it
        room TEXT NOT NULL,
        first INTEGER NOT NULL REFERENCES clans ON DELETE CASCADE,
        second INTEGER NOT NULL REFERENCES clans ON DELETE CASCADE,
        firstScore INTEGER NOT NULL,
        secondScore INTEGER NOT NULL,
        toldBy INTEGER NOT NULL,                -- a clan; 0 once both have told the same
        time INTEGER NOT NULL,
        PRIMARY KEY (room, first, second, firstScore, secondScore)
    ) STRICT, WITHOUT ROWID;
    PRAGMA user_version = 10;
)",
                         R"(
    PRAGMA user_version = 11;                   -- more names look alike, see prepareTables()
)",
                         R"(
    UPDATE clans SET owner = (                  -- banned players led some clans
        SELECT account FROM clanMembers JOIN accounts ON accounts.id = account WHERE clan = clans.id ORDER BY banned, joined LIMIT 1
    ) WHERE owner IN (SELECT id FROM accounts WHERE banned);
    PRAGMA user_version = 12;
)",
                         R"(
    DROP TABLE clanWars;
    CREATE TABLE clanWars (                     -- how a war has ended, as members tell it
        id INTEGER PRIMARY KEY,
        room TEXT NOT NULL,
        first INTEGER NOT NULL REFERENCES clans ON DELETE CASCADE,
        second INTEGER NOT NULL REFERENCES clans ON DELETE CASCADE,
        firstScore INTEGER NOT NULL,
        secondScore INTEGER NOT NULL,
        toldBy INTEGER NOT NULL,                -- a clan; 0 once the result counts
        account INTEGER NOT NULL,               -- the member who told it first
        isSure INTEGER NOT NULL,                -- 1: it will count if the other clan tells nothing
        time INTEGER NOT NULL
    ) STRICT;
    CREATE INDEX clanWarsByRoom ON clanWars (room);
    PRAGMA user_version = 13;
)",
                         R"(
    UPDATE OR IGNORE accounts SET uid = substr(uid, 4) WHERE uid LIKE 'vk@%';    -- phones know these players by the bare number
    PRAGMA user_version = 14;
)",
                         R"(
    ALTER TABLE accounts ADD COLUMN named INTEGER NOT NULL DEFAULT 0;    -- 1 once the player has chosen his name
    UPDATE accounts SET named = 1 WHERE name <> 'Player ' || id AND name NOT LIKE 'Player ' || id || '-____';
    PRAGMA user_version = 15;
)",
                         R"(
    CREATE TABLE IF NOT EXISTS clanLeavers (    -- who has left a clan on the last day; a war that he fought still counts
        account INTEGER NOT NULL REFERENCES accounts,
        clan INTEGER NOT NULL REFERENCES clans ON DELETE CASCADE,
        time INTEGER NOT NULL,
        PRIMARY KEY (account, clan)
    ) STRICT, WITHOUT ROWID;
    PRAGMA user_version = 16;
)"};

void foldNames(Database& database, Sql all, Sql change) {
    std::map<int64_t, std::string> names;
    for (auto rows = database.query(all); rows.next();) names[rows.number(0)] = rows.text(1);
    for (const auto& [id, name] : names) database.run(change, id, lookOf(name));
}

}

void prepareTables(Database& database) {
    Database::Transaction transaction(database);
    auto done = static_cast<size_t>(*database.number("PRAGMA user_version"));
    if (done > std::size(steps)) throw DatabaseError("the accounts were written by a newer version of this server");
    for (size_t i = done; i < std::size(steps); ++i) database.runAll(steps[i]);
    // When two existing names look alike, both players keep theirs. So do clans with their tags.
    if (done < 11) {
        foldNames(database, "SELECT id, name FROM accounts", "UPDATE OR IGNORE accounts SET plainName = ?2 WHERE id = ?1");
        foldNames(database, "SELECT id, name FROM clans", "UPDATE clans SET plainName = ?2 WHERE id = ?1");
        foldNames(database, "SELECT id, tag FROM clans", "UPDATE OR IGNORE clans SET plainTag = ?2 WHERE id = ?1");
    }
    transaction.commit();
}

}

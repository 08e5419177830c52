#include "services/gameserver/tables.h"

#include "services/gameserver/names.h"

#include <iterator>
#include <map>

namespace tess {

namespace {

// A file remembers how many of these it has been through, so each ends with its number. Add to the end, and change
// nothing that was released.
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
)"};

// Who has a name that looks like that of another player keeps it.
void foldNames(Database& database) {
    std::map<int64_t, std::string> names;
    for (auto rows = database.query("SELECT id, name FROM accounts"); rows.next();) names[rows.number(0)] = rows.text(1);
    for (const auto& [id, name] : names)
        database.run("UPDATE OR IGNORE accounts SET plainName = ?2 WHERE id = ?1", id, lookOf(name));
}

}

void prepareTables(Database& database) {
    Database::Transaction transaction(database);
    auto done = static_cast<size_t>(*database.number("PRAGMA user_version"));
    if (done > std::size(steps)) throw DatabaseError("the accounts were written by a newer version of this server");
    for (size_t i = done; i < std::size(steps); ++i) database.runAll(steps[i]);
    if (done < 3) foldNames(database);
    transaction.commit();
}

}

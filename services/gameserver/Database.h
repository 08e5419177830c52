#pragma once

#include <concepts>
#include <cstdint>
#include <filesystem>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

struct sqlite3;
struct sqlite3_stmt;

namespace tess {

struct DatabaseError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// A statement from the source code. Other values can't become part of the statement; they are bound to ?1, ?2, …
struct Sql {
    consteval Sql(const char* text) : text(text) {}
    const char* text;
};

// A connection to an SQLite file. A committed transaction survives a crash of the program and a power failure.
//
//     Database::Transaction transaction(database);
//     database.run("UPDATE accounts SET money = money + ?2 WHERE id = ?1", account, 50);
//     transaction.commit();
class Database {
public:
    explicit Database(const std::filesystem::path& file);
    ~Database();
    Database(const Database&) = delete;

    class Rows {
    public:
        template<class... Values>
        explicit Rows(sqlite3_stmt* statement, const Values&... values) : statement_(statement) {
            int place = 0;
            (bind(++place, values), ...);
        }
        ~Rows();
        Rows(const Rows&) = delete;

        bool next();
        int64_t number(int column) const;
        std::string text(int column) const;

    private:
        void bind(int place, std::integral auto value) { bindNumber(place, static_cast<int64_t>(value)); }
        void bind(int place, std::string_view value) { bindText(place, value); }
        void bindNumber(int place, int64_t value);
        void bindText(int place, std::string_view value);
        sqlite3_stmt* statement_;
    };

    template<class... Values>
    Rows query(Sql sql, const Values&... values) {
        return Rows(prepared(sql.text), values...);
    }
    // Returns the number of changed rows.
    template<class... Values>
    int run(Sql sql, const Values&... values) {
        query(sql, values...).next();
        return changedRows();
    }
    template<class... Values>
    std::optional<int64_t> number(Sql sql, const Values&... values) {
        Rows rows = query(sql, values...);
        return rows.next() ? std::optional(rows.number(0)) : std::nullopt;
    }
    template<class... Values>
    std::optional<std::string> text(Sql sql, const Values&... values) {
        Rows rows = query(sql, values...);
        return rows.next() ? std::optional(rows.text(0)) : std::nullopt;
    }
    int64_t lastId() const;
    int64_t changes() const;    // changed rows since the file was opened

    // The destructor undoes the changes unless commit() was called.
    class Transaction {
    public:
        explicit Transaction(Database& database);
        ~Transaction();
        Transaction(const Transaction&) = delete;
        void commit();

    private:
        Database& database_;
        bool open_ = true;
    };

    // All reads during its lifetime see the same state of the database. It doesn't block writers.
    class Reading {
    public:
        explicit Reading(Database& database) : database_(database) { database.runAll("BEGIN"); }
        ~Reading();
        Reading(const Reading&) = delete;

    private:
        Database& database_;
    };

    // Runs several statements that have no values.
    void runAll(Sql sql);

private:
    sqlite3_stmt* prepared(const char* sql);
    int changedRows() const;

    sqlite3* connection_ = nullptr;
    std::map<const char*, sqlite3_stmt*> statements_;
};

}

#include "services/gameserver/Database.h"

#include <sqlite3.h>

namespace tess {

namespace {

[[noreturn]] void fail(sqlite3* connection) {
    const char* file = sqlite3_db_filename(connection, "main");
    throw DatabaseError(std::string(file ? file : "the accounts") + ": " + sqlite3_errmsg(connection));
}

void check(sqlite3* connection, int result) {
    if (result != SQLITE_OK) fail(connection);
}

}

Database::Database(const std::filesystem::path& file) {
    int result = sqlite3_open_v2(file.c_str(), &connection_, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE, nullptr);
    try {
        if (result != SQLITE_OK) throw DatabaseError(file.string() + ": " + sqlite3_errmsg(connection_));
        if (sqlite3_db_readonly(connection_, "main") == 1) throw DatabaseError(file.string() + " can't be written");
        sqlite3_busy_timeout(connection_, 10'000);
        runAll("PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; PRAGMA foreign_keys = ON");
    } catch (...) {
        sqlite3_close(connection_);
        throw;
    }
}

Database::~Database() {
    for (auto& [text, statement] : statements_) sqlite3_finalize(statement);
    sqlite3_close(connection_);
}

sqlite3_stmt* Database::prepared(const char* sql) {
    sqlite3_stmt*& statement = statements_[sql];
    if (!statement)
        check(connection_, sqlite3_prepare_v3(connection_, sql, -1, SQLITE_PREPARE_PERSISTENT, &statement, nullptr));
    if (sqlite3_stmt_busy(statement))
        throw std::logic_error(std::string("a statement was started again before its end: ") + sql);
    return statement;
}

void Database::runAll(Sql sql) { check(connection_, sqlite3_exec(connection_, sql.text, nullptr, nullptr, nullptr)); }
int Database::changedRows() const { return sqlite3_changes(connection_); }
int64_t Database::changes() const { return sqlite3_total_changes64(connection_); }
int64_t Database::lastId() const { return sqlite3_last_insert_rowid(connection_); }

Database::Rows::~Rows() {
    sqlite3_reset(statement_);
    sqlite3_clear_bindings(statement_);
}

bool Database::Rows::next() {
    int result = sqlite3_step(statement_);
    if (result != SQLITE_ROW && result != SQLITE_DONE) fail(sqlite3_db_handle(statement_));
    return result == SQLITE_ROW;
}

int64_t Database::Rows::number(int column) const { return sqlite3_column_int64(statement_, column); }

std::string Database::Rows::text(int column) const {
    const void* text = sqlite3_column_blob(statement_, column);
    return std::string(static_cast<const char*>(text), static_cast<size_t>(sqlite3_column_bytes(statement_, column)));
}

void Database::Rows::bindNumber(int place, int64_t value) {
    check(sqlite3_db_handle(statement_), sqlite3_bind_int64(statement_, place, value));
}

void Database::Rows::bindText(int place, std::string_view value) {
    const char* text = value.empty() ? "" : value.data();    // a null pointer would be stored as NULL
    check(sqlite3_db_handle(statement_),
          sqlite3_bind_text64(statement_, place, text, value.size(), SQLITE_TRANSIENT, SQLITE_UTF8));
}

Database::Transaction::Transaction(Database& database) : database_(database) { database.runAll("BEGIN IMMEDIATE"); }

Database::Transaction::~Transaction() {
    if (open_) sqlite3_exec(database_.connection_, "ROLLBACK", nullptr, nullptr, nullptr);
}

Database::Reading::~Reading() { sqlite3_exec(database_.connection_, "ROLLBACK", nullptr, nullptr, nullptr); }

void Database::Transaction::commit() {
    database_.runAll("COMMIT");
    open_ = false;
}

}

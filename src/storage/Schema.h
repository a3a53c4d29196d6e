#pragma once

#include <string>

namespace SQLite {
class Database;
}

namespace vardel {

struct SchemaVersion;

SchemaVersion readSchemaVersion(SQLite::Database &connection);

// Brings a file to the current schema in one transaction; rows are kept. A version that nobody knows how to
// bring up to date is logged and left as it is. Throws SQLite::Exception, the file is then unchanged.
void migrate(SQLite::Database &connection);

// Those of a table that the one of the same name in another schema has as well, for a statement.
std::string sharedColumns(SQLite::Database &connection, const std::string &table, const std::string &other);

} // namespace vardel

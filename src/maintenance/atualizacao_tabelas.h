#pragma once
#include <QString>

// The reference tables (codes, rates, messages) can be replaced by those of a newer tables file, a SQLite database.
inline const QString ArquivoTabelas = QStringLiteral("ZUNKELTA_TABELAS.db");

// Replaces the tables of which the file has a later version, and deletes the file when that is done. The revenue codes
// that the user has added stay. All tables change together or, after a DatabaseError, none. Returns what the user is
// told: which tables have changed, or why none has.
QString LerBancos(const QString &arquivo);

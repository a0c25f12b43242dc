#pragma once
#include <QString>

// The reference tables (codes, rates, messages) can be replaced by those of a newer tables file, a SQLite database.
inline const QString ArquivoTabelas = QStringLiteral("ZUNKELTA_TABELAS.db");

// Replaces the tables of which the file has a later version. When that is done, a file in the program's own folder is
// deleted. The revenue codes that the user has added stay, and later months. All tables change together or, after a
// DatabaseError, none. Returns what the user is told: which tables have changed, or why none has.
QString LerBancos(const QString &arquivo);

import type { CodeTableName } from '@/contract/services/codeTable'

/** A database of another version is emptied and filled anew. */
export const VERSION = '1.2'

export const tables = {
  Metadata: 'Property VARCHAR PRIMARY KEY NOT NULL UNIQUE, Value TEXT',
  Sector: `
    sectornum INTEGER PRIMARY KEY AUTOINCREMENT NOT NULL, sectorname VARCHAR(255),
    chilspelling VARCHAR(255), parentsectornum INT(50), category INT(50), hascomponents INT(50),
    blockcode VARCHAR(255), marketcode VARCHAR(255), crossmarket INT(50)`,
  SecuSector: 'secuid INT(50), sectornum INT(50), PRIMARY KEY (secuid, sectornum)',
  Security: `
    secuid INTEGER PRIMARY KEY AUTOINCREMENT NOT NULL, gilcode VARCHAR(255),
    tradingcode VARCHAR(255), secuabbr VARCHAR(255), chilspelling VARCHAR(255),
    secucategorycodei INT(50), secucategorycodeii INT(50), exchangecode INT(50),
    hsexchangecode VARCHAR(255), secucategoryone INT(50), secucategorytwo INT(50),
    hscode VARCHAR(255)`,
}

/** Each is named by its table and its column: "Security_hscode". */
export const indexes: readonly [table: CodeTableName, column: string, unique?: true][] = [
  ['Sector', 'sectornum', true],
  ['Sector', 'parentsectornum'],
  ['SecuSector', 'secuid'],
  ['SecuSector', 'sectornum'],
  ['Security', 'secuid', true],
  ['Security', 'gilcode'],
  ['Security', 'hscode'],
]

/** Programs that connect to a PostgreSQL database. Whatever the names and the password hold, they arrive unchanged. */
import { t } from '@/core/text/i18n'

export interface Connection {
  host: string
  database: string
  user: string
  password: string
  withTls: boolean
}

const port = 5432
const sslMode = ({ withTls }: Connection) => (withTls ? 'verify-full' : 'disable')
const certificatePath = () => t('/home/<домашняя_директория>/.postgresql/root.crt')

/** JSON's strings are those of Java, JavaScript and Go as well. */
const literal = (text: string) => JSON.stringify(text)
const backslashed = (text: string, signs: RegExp) => text.replace(signs, '\\$&')

/** The pairs of a keyword/value connection string; what has no value is left out. */
function keywords({ host, database, user, password }: Connection, sslmode?: string) {
  const pairs = {
    host,
    port: String(port),
    sslmode,
    dbname: database,
    user,
    password,
    target_session_attrs: 'read-write',
  }
  return Object.entries(pairs).flatMap(([name, value]) => {
    if (value === undefined) return []
    return `${name}=${/^[^\s'\\]+$/.test(value) ? value : `'${backslashed(value, /['\\]/g)}'`}`
  })
}

/** One pair a line, for a string in which `signs` need a backslash. */
const keywordLines = (connection: Connection, signs: RegExp) =>
  keywords(connection, sslMode(connection))
    .map((pair) => `    ${backslashed(pair, signs)}`)
    .join('\n')

export const pythonSample = (connection: Connection) => `import psycopg2

conn = psycopg2.connect("""
${keywordLines(connection, /["\\]/g)}
""")

cursor = conn.cursor()
cursor.execute("SELECT version()")
print(cursor.fetchone())

conn.close()`

export const phpSample = (connection: Connection) => `<?php
$conn = pg_connect("
${keywordLines(connection, /["\\$]/g)}
");

$result = pg_query($conn, "SELECT version()");
echo pg_fetch_row($result)[0], PHP_EOL;

pg_close($conn);`

export function javaSample(connection: Connection) {
  const { host, database, user, password, withTls } = connection
  const query = `targetServerType=master&ssl=${withTls}&sslmode=${sslMode(connection)}`
  return `package com.example;

import java.sql.*;

public class App {
  public static void main(String[] args) {
    String url = ${literal(`jdbc:postgresql://${host}:${port}/${encodeURIComponent(database)}?${query}`)};
    String user = ${literal(user)};
    String password = ${literal(password)};

    try {
      Class.forName("org.postgresql.Driver");
      Connection conn = DriverManager.getConnection(url, user, password);
      ResultSet result = conn.createStatement().executeQuery("SELECT version()");
      if (result.next()) System.out.println(result.getString(1));
      conn.close();
    } catch (Exception error) {
      error.printStackTrace();
    }
  }
}`
}

/** Lines that only a secure connection needs. */
const forTls = ({ withTls }: Connection, lines: string) => (withTls ? `\n${lines}` : '')

export function nodeSample(connection: Connection) {
  const [user, password, database] = [connection.user, connection.password, connection.database].map(encodeURIComponent)
  const tls = `  ssl: {
    rejectUnauthorized: true,
    ca: fs.readFileSync(${literal(certificatePath())}).toString(),
  },`
  return `const pg = require("pg");${forTls(connection, 'const fs = require("fs");')}

const client = new pg.Client({
  connectionString: ${literal(`postgres://${user}:${password}@${connection.host}:${port}/${database}`)},${forTls(connection, tls)}
});

async function main() {
  await client.connect();
  const { rows } = await client.query("SELECT version()");
  console.log(rows[0]);
  await client.end();
}

main();`
}

export function goSample(connection: Connection) {
  const pairs = keywords(connection, connection.withTls ? 'verify-full' : undefined)
  const tls = `  pem, err := os.ReadFile(${literal(certificatePath())})
  if err != nil {
    fail("Unable to read the certificate", err)
  }
  roots := x509.NewCertPool()
  if !roots.AppendCertsFromPEM(pem) {
    fail("Unable to add the certificate", os.ErrInvalid)
  }
  config.TLSConfig = &tls.Config{RootCAs: roots, ServerName: config.Host}
`
  return `package main

import (
  "context"${forTls(connection, '  "crypto/tls"\n  "crypto/x509"')}
  "fmt"
  "os"

  "github.com/jackc/pgx/v4"
)

func fail(reason string, err error) {
  fmt.Fprintf(os.Stderr, "%s: %v\\n", reason, err)
  os.Exit(1)
}

func main() {
  config, err := pgx.ParseConfig(${literal(pairs.join(' '))})
  if err != nil {
    fail("Unable to parse the settings", err)
  }
${forTls(connection, tls)}
  conn, err := pgx.ConnectConfig(context.Background(), config)
  if err != nil {
    fail("Unable to connect", err)
  }
  defer conn.Close(context.Background())

  var version string
  if err := conn.QueryRow(context.Background(), "select version()").Scan(&version); err != nil {
    fail("Unable to query", err)
  }
  fmt.Println(version)
}`
}

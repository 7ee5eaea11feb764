/** What stands around each sample: what to install before it, and how it is run. */
import { t } from '@/core/text/i18n'
import type { CodeLanguage } from '@/uikit/code/languages'
import { settings } from '@/config'
import { goSample, javaSample, nodeSample, phpSample, pythonSample, type Connection } from './samples'

interface Guide {
  title: string
  goal: string
  language: CodeLanguage
  dependencies: string
  file: string
  sample: (connection: Connection) => string
  run: string
}

const version = 'PostgreSQL 15.5 on x86_64-pc-linux-gnu, compiled by gcc 11.4.0, 64-bit'
const install = (packages: string, ...more: string[]) =>
  ['sudo apt update', `sudo apt install -y ${packages}`, ...more].join(' && \\\n')

export const certificateCommand = () =>
  [
    'mkdir -p ~/.postgresql',
    `wget "${settings.postgresqlCertificateUrl}" -O ~/.postgresql/root.crt`,
    'chmod 0600 ~/.postgresql/root.crt',
  ].join(' && \\\n')

export const guides = (): Guide[] => [
  {
    title: 'Python',
    goal: 'cloud-postgre-connection-python-tab',
    language: 'python',
    dependencies: install('python3 python3-psycopg2'),
    file: 'connect.py',
    sample: pythonSample,
    run: `python3 connect.py\n('${version}',)`,
  },
  {
    title: 'PHP',
    goal: 'cloud-postgre-connection-php-tab',
    language: 'php',
    dependencies: install('php php-pgsql'),
    file: 'connect.php',
    sample: phpSample,
    run: `php connect.php\n${version}`,
  },
  {
    title: 'Java',
    goal: 'cloud-postgre-connection-java-tab',
    language: 'java',
    dependencies: install('default-jdk maven'),
    file: `App.java ${t('(файл необходимо создать в директории project/src/java/com/example)')}`,
    sample: javaSample,
    run: `java -jar target/app-0.1.0-jar-with-dependencies.jar\n${version}`,
  },
  {
    title: 'Node.js',
    goal: 'cloud-postgre-connection-node-tab',
    language: 'javascript',
    dependencies: install('nodejs npm', 'npm install pg'),
    file: 'app.js',
    sample: nodeSample,
    run: `node app.js\n{\n  version: '${version}'\n}`,
  },
  {
    title: 'Go',
    goal: 'cloud-postgre-connection-go-tab',
    language: 'go',
    dependencies: install('golang git', 'go mod init example', 'go get github.com/jackc/pgx/v4'),
    file: 'connect.go',
    sample: goSample,
    run: `go run connect.go\n${version}`,
  },
]

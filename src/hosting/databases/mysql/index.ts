export { databaseNameMaxLength, useMysqlValidators } from './mysqlRules'
export { useMysqlStore } from './mysqlStore'
export { texts as mysqlTexts } from './texts'

export { databaseNameMaxLength, useMysqlValidators } from './mysqlRules'
export { texts as mysqlTexts } from './texts'

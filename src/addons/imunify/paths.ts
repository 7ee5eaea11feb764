export const imunifyPath = '/cloudservices/imunify'
export const scannerPath = `${imunifyPath}/aibolit`
export const antivirusPath = `${imunifyPath}/antivirus`

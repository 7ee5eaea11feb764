import { existsSync, readFileSync } from 'node:fs'

/** Those of the frame, the menus and the rows of lists. */
const names = `
  arrowLeft-12-outlined arrowUndo-20-outlined book-20-outlined Branch-20-outlined brainCircuit-20-outlined cdn-20-outlined
  chevronDown-16-outlined cloud-24-outlined cloudDatabase-20-outlined copy-16-outlined cross-16-outlined dns-24-outlined
  documentFilledBriefcase-24-outlined edit-16-outlined faq-24-outlined folderLinked-20-outlined globe-24-outlined
  grip-16-outlined hosting-24-outlined img-20-outlined info-16-outlined kebab-16-filled kuber-20-outlined layer-20-outlined
  loaderN-20-filled loaderO-32-filled loaderR-32-filled loaderU-32-filled loaderZ-36-filled mail-24-outlined
  monitoring-20-outlined network-20-outlined partnership-24-outlined pin-16-filled pin-16-outlined plus-16-outlined
  projects-20-outlined s3-20-outlined search-16-outlined service-24-outlined settings-24-outlined sidebarSettings-16-outlined
  sort-20-outlined tg-20-filled trash-16-outlined viewGrid-16-outlined vps-20-outlined walletCreditCard-24-outlined
  zorunLogo-24-filled`

/** The pictures that nearly every page shows, by name: as one text, they need no request each. */
export function readCommonIcons() {
  const fileOf = (name: string) => `${import.meta.dirname}/../public/icons/${name}.svg`
  const drawn = names
    .trim()
    .split(/\s+/)
    .filter((name) => existsSync(fileOf(name)))
  return Object.fromEntries(drawn.map((name) => [name, readFileSync(fileOf(name), 'utf8').trim()]))
}

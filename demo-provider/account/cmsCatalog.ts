/** The systems that the installer offers. */
import type { CmsEntry, CmsVersion } from '@/service-definitions/cms.legacy'

/**
 * The keys are the ids that entries refer to in `settings`, where they are strings.
 */
export const cmsSettings = {
  1: { name: 'site_name' },
  2: { name: 'site_description' },
  3: { name: 'admin_login' },
  4: { name: 'admin_password' },
  10: { name: 'admin_email' },
}

/**
 * A version is shown under its own number unless a name is given, and the flag is a string, so '0'
 * is truthy and has to be compared.
 */
const edition = (version: string, name = version, price = 0, isBuyOnly = false): CmsVersion => ({
  version,
  version_display: name,
  price,
  is_buy_only: isBuyOnly ? '1' : '0',
})

const descriptions = {
  1: 'Универсальная система для сайтов любого назначения.',
  2: 'Система для интернет-магазина: каталог, корзина и заказы.',
  3: 'Система для публикаций и общения посетителей.',
}

/**
 * The first type picks the description, so `types` can't be empty and its order matters. One
 * priced version is enough to make `is_free` '0'. An overriding name is read before the address is
 * built, so both agree.
 */
function entry(title: string, types: (1 | 2 | 3)[], versions: CmsVersion[], facts: Partial<CmsEntry> = {}): CmsEntry {
  const name = facts.name ?? title.toLowerCase()
  return {
    name,
    name_display: title,
    cms_desc: descriptions[types[0]!],
    cms_url: `https://${name}.example`,
    settings: ['10', '1', '3', '4'],
    versions,
    is_free: versions.some(({ price }) => price) ? '0' : '1',
    types: types.map(String),
    ...facts,
  }
}

/**
 * Names are overridden where the lowercased title would contain Cyrillic letters or a dot.
 */
export const cmsCatalog = [
  entry('WordPress', [1, 3], [edition('6.7'), edition('6.6')], { settings: Object.keys(cmsSettings) }),
  entry('1С-Битрикс', [1, 2], [edition('start', 'Старт', 6_200), edition('business', 'Бизнес', 83_900, true)], {
    name: 'bitrix',
    settings: [],
  }),
  entry('Joomla', [1], [edition('5.2'), edition('4.4')]),
  entry('Django', [1], [edition('5.1')], { settings: ['3', '4', '10'] }),
  entry('OpenCart', [2], [edition('4.0')]),
  entry('MODX', [1], [edition('3.1')]),
  entry('Drupal', [1], [edition('11.1')]),
  entry('PrestaShop', [2], [edition('8.2')]),
  entry('phpBB', [3], [edition('3.3')]),
  entry('PHPShop', [2], [edition('6', 'Basic', 14_900)]),
  entry('Amiro.CMS', [2], [edition('shop', 'Витрина', 9_900, true)], { name: 'amiro' }),
]

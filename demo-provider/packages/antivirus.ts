/*
 * Presents made-up malware on some sites of "demo" and "trouble" accounts and lets it be healed or
 * reverted. The findings are tied to the account's hosting sites and kept per world. Healing and
 * reverting both go through `treat`, which flips a flag on the kept entries, so the next listing
 * shows the result; no file on disk is touched.
 */
import { AntivirusServiceHttpClient, type MalwareChoice, type ReportResult } from '@/service-definitions/antivirus.v1'
import { hosting } from '../account/hosting'
import { implement } from '../server/implement'
import { nextId, worldState, type World } from '../server/world'

/** Beginning of a site's name → what is found there. A file named "locked" can't be healed. */
const findings = {
  'blog-': ['index.php', 'uploads/cache.php', 'includes/locked.php'],
  forum: Array.from({ length: 11 }, (_, index) => `attachments/image${index + 1}.php`),
  'shop-': ['healed/mailer.php'],
}

const infected = worldState((world) => {
  if (world.kind !== 'demo' && world.kind !== 'trouble') return []
  return Object.entries(findings).flatMap(([beginning, files]) => {
    const site = hosting(world).sites.find(({ name }) => name.startsWith(beginning))
    // An account without a site of that name simply has no such report, as flatMap drops the empty
    // list.
    if (!site) return []
    const malware = files.map((file) => ({
      malware_id: nextId(),
      file_name: `/home/${world.login[0]}/${world.login}/${site.name}/public_html/${file}`,
      signature: `<?php /* образец вредоносного кода */ echo '<b>${file}</b>'; ?>`,
      is_healed: file.startsWith('healed'),
    }))
    return [{ report_id: nextId(), site_id: site.id, site_name: site.name, malware }]
  })
})

function treat(world: World, { report_id, malware_id }: MalwareChoice, isHealed: boolean): ReportResult {
  // An unknown report gives an empty list, so each of its ids is answered with FILE_NOT_FOUND.
  const files = infected(world).find((site) => site.report_id === report_id)?.malware ?? []
  // Each file has its own result, so one that fails doesn't stop the others.
  const result = malware_id.map((id) => {
    const file = files.find((found) => found.malware_id === id)
    if (!file) return { malware_id: id, error: { error_code: 'FILE_NOT_FOUND' as const, message: 'Файл не найден' } }
    if (file.file_name.includes('locked'))
      return {
        malware_id: id,
        error: { error_code: 'PERMISSION_DENIED' as const, message: 'Нет прав на изменение файла' },
      }
    file.is_healed = isHealed
    return { malware_id: id }
  })
  return { report_id, result }
}

export default implement(AntivirusServiceHttpClient, {
  getInfectedSites: (_, world) => ({ infected_site: infected(world) }),
  heal: ({ report }, world) => ({ result: report.map((choice) => treat(world, choice, true)) }),
  revert: (choice, world) => treat(world, choice, false),
})

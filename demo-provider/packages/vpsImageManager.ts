/** Machine images. The making of one from a link that holds "broken" fails. */
import { ManageServiceHttpClient, type Image } from '@/service-definitions/vpsImageManager.v1'
import { isBlocked, removeFrom } from '../cloud/account'
import { findImage, gigabyte, imagePrices, images, needOf, newImage } from '../cloud/images'
import { installed } from '../cloud/installation'
import { listOf, ownFields, type Fields } from '../cloud/listLanguage'
import { refuseAction, setUp } from '../cloud/serverJobs'
import { findServer } from '../cloud/servers'
import { userImage } from '../cloud/software'
import { isEnough, regions } from '../cloud/tariffs'
import { implement, implementPath, refuse } from '../server/implement'
import { startJob } from '../server/jobs'
import { sendEvent } from '../server/live'
import { worldState, type World } from '../server/world'

/**
 * Makes text order agree with number order. As plain text '9.5' would come after '10'; with two
 * decimals and leading zeros up to 20 characters it comes before.
 */
const asSortable = (number: unknown) => Number(number).toFixed(2).padStart(20, '0')
const fields: Fields<Image> = {
  ...ownFields('id', 'name', 'region', 'created_at'),
  // These two fields are compared as padded text, and price stands for the price of a day.
  size_bytes: (image) => asSortable(image.size_bytes),
  price: (image) => asSortable(image.price_day),
}

/**
 * Latin letters, digits, spaces, dots and hyphens, 1 to 255 of them. A missing name becomes empty
 * and fails.
 */
const isName = (name = '') => /^[a-z\d .-]{1,255}$/i.test(name)
const isLink = (link = '') => /^https?:\/\/\S+$/.test(link)
const isOpenRegion = (id: string) => regions.some((region) => region.id === id && region.available)
/**
 * Gigabytes of disk assumed for an image that comes from a link or an upload, where there is no
 * server to take the size from.
 */
const linkedDisk = 10
/** The server that each image was last installed on. */
const targets = worldState(() => new Map<Image, string>())

/**
 * Settles an image 15 seconds later. The status is set before the event goes out, so whoever
 * reloads the list on the event finds the new status. The job works on the image object itself,
 * which is why callers pass the stored one.
 */
function finish(world: World, image: Image, status: 'CREATED' | 'ERROR', event: string) {
  startJob(world, 15_000, () => {
    image.status = status
    sendEvent(world, event, { id: image.id })
  })
}

const service = implement(ManageServiceHttpClient, {
  getRegionList: () => ({ regions }),
  getList(request, world, call) {
    const { items, total } = listOf(images(world), request, fields, call)
    return { images: items, total_count: total }
  },
  getCalculation({ file_size, link, vps_id }, world) {
    // A valid link wins over a server. Disk sizes of servers are divided by 1024 to get gigabytes;
    // an unknown server gives 0.
    const disk = isLink(link) ? linkedDisk : (findServer(world, vps_id)?.configuration?.disk_size ?? 0) / 1024
    // A file size that is missing, 0 or no number falls back to a fifth of the disk: a server with
    // 51200 has 50 gigabytes, so its image is taken as 10. A size of 0 is refused below.
    const size = Number(file_size) || Math.round((disk * gigabyte) / 5)
    return size ? { price_calculation_info: imagePrices(size) } : refuse('IMPOSSIBLE_TO_CALCULATE')
  },
  // The first check that fails decides the answer, and nothing is stored until all have passed.
  // The source holds either a server or a link, and the key that is present tells which.
  createImage({ source, name, region }, world) {
    if (isBlocked(world)) return refuse('SERVICE_DISABLED')
    if (!isName(name)) return refuse('VALIDATION_ERROR')
    if (!isOpenRegion(region)) return refuse('REGION_NOT_FOUND')
    let disk = linkedDisk
    if ('vps' in source) {
      const server = findServer(world, source.vps.id)
      if (!server) return refuse('VPS_NOT_FOUND')
      if (server.archived) return refuse('VPS_ARCHIVED')
      if (server.migrating) return refuse('VPS_MIGRATING')
      if (server.unblocking) return refuse('VPS_UNBLOCKING')
      // An image made from a server has to stay in that server's region; moving it is a later
      // step, done by updateImage.
      if (server.region !== region) return refuse('REGION_MISMATCH')
      disk = (server.configuration?.disk_size ?? 0) / 1024
    } else if (!isLink(source.link.link)) return refuse('INVALID_URL')

    const image = newImage(name, region, disk, { status: 'CREATING' })
    // The image enters the list at the front while it is still CREATING, so it can be seen before
    // finish settles it.
    images(world).unshift(image)
    if ('link' in source && source.link.link.includes('broken'))
      finish(world, image, 'ERROR', 'vps.image.creation.error')
    else finish(world, image, 'CREATED', 'vps.image.created')
    return { image }
  },
  getDownloadLink({ id }, world, call) {
    const { status } = findImage(world, id) ?? call.fail(404)
    // A file exists just for a finished image. A move gets its own code, and the other states
    // share INTERNAL_ERROR.
    if (status !== 'CREATED') return refuse(status === 'MIGRATING' ? 'IMAGE_MIGRATING' : 'INTERNAL_ERROR')
    return { download_link_info: { link: `https://images.zorun.example/${id}.qcow2?issued=${Date.now()}` } }
  },
  updateImage({ id, name, region }, world, call) {
    const image = findImage(world, id) ?? call.fail(404)
    // Worked out before Object.assign overwrites the region, after which the two would be equal.
    const moves = region !== image.region
    if (isBlocked(world)) return refuse('SERVICE_DISABLED')
    if (image.status === 'MIGRATING') return refuse('IMAGE_MIGRATING')
    // The region is checked just when it changes, so an image in a region that has closed can
    // still be renamed.
    if (!isName(name) || (moves && !isOpenRegion(region))) return refuse('VALIDATION_ERROR')
    // Without a move the last argument is false, which Object.assign skips, so a mere rename
    // leaves the status alone and needs no job.
    Object.assign(image, { name, region }, moves && { status: 'MIGRATING' })
    if (moves) finish(world, image, 'CREATED', 'vps.image.updated')
    return { image }
  },
  deleteImage({ id }, world, call) {
    const image = findImage(world, id) ?? call.fail(404)
    // An image can't go while the server that it was last installed on is still being reinstalled.
    // restoreImage leaves the server's id in targets for this check.
    if (findServer(world, targets(world).get(image))?.status === 'REINSTALLING') return refuse('IMAGE_RESTORING')
    removeFrom(images(world), image)
    return { image }
  },
  // The checks run from the image to the server and then to how the two fit: same region, and a
  // configuration that covers what the image needs. Nothing changes until all have passed.
  restoreImage({ id, vps_id }, world, call) {
    const image = findImage(world, id) ?? call.fail(404)
    const server = findServer(world, vps_id)
    if (!server) return refuse('VALIDATION_ERROR')
    if (isBlocked(world)) return refuse('SERVICE_DISABLED')
    if (image.status !== 'CREATED') return refuse(image.status === 'MIGRATING' ? 'IMAGE_MIGRATING' : 'IMAGE_NOT_READY')
    if (server.archived || refuseAction(world, server)) return refuse('UNSUITABLE_VPS_STATUS')
    if (server.region !== image.region) return refuse('REGION_MISMATCH')
    if (!isEnough(server.configuration, needOf(image))) return refuse('CONFIGURATION_NOT_ENOUGH')
    // Recorded before the reinstallation starts, so that deleteImage can refuse from the first
    // moment on.
    targets(world).set(image, server.id)
    server.software = installed(userImage)
    setUp(world, server, 'REINSTALLING')
    return { restore: { status: 'PROCESSING' } }
  },
})

/** Keeps no byte: only the size counts. */
const upload = implementPath('POST', '/cloud/image/upload/{region}', ({ region, name }, world, call) => {
  // Name and region may be missing here: an absent name becomes empty and an absent region becomes
  // the text 'undefined', and neither passes. All failures share a plain 400 with no code.
  if (isBlocked(world) || !isName(String(name ?? '')) || !isOpenRegion(String(region))) return call.fail(400)
  // The size is the length of the received body, and the price follows from it; the disk stays at
  // the assumed value.
  const { size_bytes, price_day } = imagePrices(call.raw.length)
  const image = newImage(String(name), String(region), linkedDisk, { status: 'CONVERTING', size_bytes, price_day })
  images(world).unshift(image)
  finish(world, image, 'CREATED', 'vps.image.created')
  return {}
})

/**
 * Both parts are lists of handlers, so they are joined into one.
 */
export default [...service, ...upload]

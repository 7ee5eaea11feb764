/*
 * Builds the server images that a world starts with, finds them by id and works out their prices
 * and the disk that they need. Prices follow the filled bytes, while the need of a server follows
 * the whole disk. Byte counts are kept in the records as strings, so they have to be turned into
 * numbers before any reckoning. The need is told in units of 2 ** 20 bytes: a disk of 10 gigabytes
 * asks for 10240.
 */
import { randomUUID } from 'node:crypto'
import type { Image } from '@/service-definitions/vpsImageManager.v1'
import { daysAgo } from '../server/dates'
import { worldState, type World } from '../server/world'
import { pricesOf, startsWithCloud } from './account'

export const gigabyte = 2 ** 30
const priceOfGigabyte = 3

/**
 * Each gigabyte begun is charged in full: 2.1 gigabytes count as 3 and cost 9 a month.
 */
export const imagePrices = (size_bytes: number) => ({
  ...pricesOf(Math.ceil(size_bytes / gigabyte) * priceOfGigabyte),
  price_month_gb: priceOfGigabyte,
  size_bytes: String(size_bytes),
})

/** `disk` in gigabytes; a fifth of it is filled. */
export function newImage(name: string, region: string, disk: number, facts: Partial<Image> = {}): Image {
  // A fifth of the disk need not be a whole number of bytes, hence the rounding before it becomes
  // a string. A disk of 10 is filled with 2 gigabytes.
  const { size_bytes, price_day } = imagePrices(Math.round((disk * gigabyte) / 5))
  const sizes = { size_bytes, disk_size_bytes: String(disk * gigabyte) }
  return { id: randomUUID(), name, region, status: 'CREATED', created_at: daysAgo(0), price_day, ...sizes, ...facts }
}

export const images = worldState((world): Image[] =>
  (startsWithCloud(world)
    ? [
        newImage('web-template', 'ru1', 10),
        newImage('big-database', 'ru1', 60),
        newImage('astana-gateway', 'kz1', 15),
        newImage('nightly-build', 'ru1', 10, { status: 'CREATING' }),
        newImage('uploaded-disk', 'ru1', 20, { status: 'CONVERTING' }),
        newImage('moving-disk', 'kz1', 10, { status: 'MIGRATING' }),
        newImage('broken-import', 'ru1', 10, { status: 'ERROR' }),
      ]
    : []
  ).map((image, age) => ({ ...image, created_at: daysAgo(age + 1) })),
)
export const findImage = (world: World, id: unknown) => images(world).find((image) => image.id === id)

/** What a server must have to take it. */
export const needOf = (image?: Image) => image && { disk_size: Math.ceil(Number(image.disk_size_bytes) / 2 ** 20) }

import type { NewWorkerGroup, Price } from '@/service-definitions/k8s.v1'
import { newWorkerGroup } from '../groupEditor/workerGroup'

/** A group of a new cluster. All that belongs to it is kept in one record, so nothing shifts when another is removed. */
export interface GroupSlot {
  id: number
  group: NewWorkerGroup
  price?: Price
  calculating?: boolean
}

let lastId = 0

export const newSlot = (group = newWorkerGroup()): GroupSlot => ({
  id: ++lastId,
  group,
  calculating: true, // until its fields are built and tell the price
})

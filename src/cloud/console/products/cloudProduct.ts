/**
 * The console imports no product. Each tells it about itself in its `section.ts`:
 *
 *     cloudProducts: [{ path: '/cloud/k8s', load: async () => (await import('./cloudProduct')).clustersProduct }]
 *
 * and the console asks `loadCloudProducts()`. Texts come from functions, so that they follow the language.
 */
import type { Component } from 'vue'
import type { GlobalEvent } from '@/core/async/buses'
import type { Service, ServiceType } from '@/service-definitions/cloud.v1'
import type { RankUpdate } from '@/service-definitions/cloudProtected.v1'
import type { RequestOptions } from '@/service-definitions/request'
import type { EntityType } from '@/service-definitions/uploadProtected.v1'
import type { LiveEvent } from '@/shell/emitter'

declare module '@/shell/sections/defineSection' {
  interface Section {
    /** What the cloud console shows of this section: see `cloud/console/products/cloudProduct.ts`. */
    cloudProducts?: CloudProductEntry[]
  }
}

interface CloudProductEntry {
  /** A page where the customer can get one. While the deployment keeps it closed, the product is not asked at all. */
  path: string
  /** Developer customers have it even then. */
  isForDevelopers?: boolean
  load(): Promise<CloudProduct>
}

type LazyComponent = () => Promise<{ default: Component }>

export interface CloudProduct {
  /** How a product with a back end of its own reads and pins its records. Cloud services share `cloudServiceKind`. */
  kind?: EntityKind
  /** How projects count and list the records of such a product. */
  inProjects?: ProjectSource
  /** Of a product whose records projects hold without counting them: whether this project holds any. */
  hasInProject?(projectId: string, options?: RequestOptions): Promise<boolean>
  /** Of a product among the cloud services: its card on a project's page, which gets `service` and `view`. */
  serviceCard?: { types: readonly ServiceType[]; load: LazyComponent }
  createEntry?(): CreateEntry
  /**
   * Its lines in the account's list of paid services. Not for what the plan's own record bills: servers with their licences,
   * addresses, snapshots and images, and databases. `services`: all cloud services; none where their list has failed.
   */
  loadBilledGroups?(options: RequestOptions, services: Promise<Service[]>): Promise<BilledGroup[]>
}

export type EntityKindType = 'VPS' | 'CLOUD' | 'K8S' | 'LB' | 'REGISTRY'

/** A record of any product, as the console knows it. What the record lacks is an empty text. */
export interface CloudEntity {
  id: string
  type: EntityKindType
  /** Absent where there are no avatars. */
  avatarType?: EntityType
  displayName: string
  /** A picture's path, or the name of an icon. */
  icon: string
  icon2x: string
  /** A small second picture. */
  badge?: string
  href: string
  slug: string
  projectId: string
  isPinned: boolean
  displayRank: string
  pinnedAt: string
}

export interface EntityChange {
  id: string
  change: 'create' | 'update' | 'remove'
}

/** How the records of one back end are read, pinned, ordered and moved. A change that is refused throws. */
export interface EntityKind {
  type: EntityKindType
  /** On the in-app bus its changes are "<topic>.create", ".update" and ".remove"; whoever asked for one announces it. */
  busTopic: Extract<GlobalEvent[0], `${string}.create`> extends `${infer Topic}.create` ? Topic : never
  /** Which of its records a live event is about, if any. */
  changeOf(event: LiveEvent): EntityChange | undefined
  /** By rank. */
  listPinned(options?: RequestOptions): Promise<CloudEntity[]>
  find(id: string, options?: RequestOptions): Promise<CloudEntity | undefined>
  /** `afterRank`, when pinning: that of the last pinned item. */
  setPinned(id: string, isPinned: boolean, afterRank?: string): Promise<void>
  /** Where "Сервис успешно закреплен" and "Сервис успешно откреплен" do not fit. */
  pinnedText?(): string
  unpinnedText?(): string
  /** Gives the new rank. */
  updateRank(id: string, update: RankUpdate): Promise<string>
  /** Gives the changed record, where the back end answers with it. */
  moveToProject(id: string, projectId: string): Promise<unknown>
}

export interface ProjectQuery {
  projectId: string
  offset: number
  limit: number
  sort: { key: 'created_at' | 'display_name'; order: 'asc' | 'desc' }
  search?: string
  /** None: all. */
  regions?: string[]
}

/** A record in a project, with what the console counts and sorts by. */
export interface ProjectEntry {
  id: string
  display_name: string
  created_at: string
  /** The price of all its parts together. */
  price_day: number
  /** The product's own record, for its card. */
  record: unknown
}

export interface ProjectSource {
  /** Its value in the filter by kinds; it also orders equal entries. */
  key: string
  filterTitle(): string
  countIcon: string
  /** The word behind the number. */
  countText(count: number): string
  list(query: ProjectQuery, options?: RequestOptions): Promise<{ items: ProjectEntry[]; totalCount: number }>
  /** Gets `record` and `view`, and announces its own changes on the in-app bus. */
  loadCard: LazyComponent
}

export interface CreateEntry {
  title: string
  description: string
  icon: string
  /** The console adds the chosen project to it. */
  path: string
  /** Lower first. */
  order: number
}

export interface BilledItem {
  name: string
  /** Roubles a day. */
  totalRate: number
  dateOrder?: string
  link: string
  icon2x: string
  badge?: string
  avatarType?: EntityType
  avatarId?: string
}
export interface BilledGroup {
  title: string
  /** Roubles a day, with what belongs to no item. */
  cost: number
  optionList: BilledItem[]
  /** Free requests of the CDN, which bills the requests of all resources together. Their cost is part of `cost`. */
  cdnFreeRequestCount?: number
  cdnBillableRequestCount?: number
  cdnRequestCost?: number
}

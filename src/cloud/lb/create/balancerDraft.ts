import { generateDefaultName } from '@/cloud/console'
import type { CreateBalancerRequest } from '@/service-definitions/lb.v1'
import { LB_NAME_MAX_LENGTH } from '../model/constants'
import { createTargetGroupDraft } from '../model/groups'

/** The order that the create page's blocks fill in, each its own fields. */
export type BalancerDraft = Omit<CreateBalancerRequest, 'ui_pinned_after_rank'>

export const createBalancerDraft = (region: string): BalancerDraft => ({
  type: 'L4',
  access_type: 'PUBLIC',
  region,
  name: generateDefaultName(LB_NAME_MAX_LENGTH),
  target_group: [createTargetGroupDraft()],
  ui_pinned: true, // as its switch says
})

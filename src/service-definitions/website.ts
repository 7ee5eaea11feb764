/** The provider's public web site. The panel asks it for the documentation of marketplace software only. */
import { defineService, get, names, post, put, type Empty, type Refusal } from './defineService'

/** What a method takes and gives beyond what is written out belongs to the web site. */
type Open = Record<string, unknown>
type Failing<Code extends string> = Open & { error?: Refusal<Code> }

export class AuthServiceHttpClient extends defineService('zorun.website.auth.AuthServiceHttpClient', {
  authenticate: post<Open, Open>('/website/auth'),
}) {}

export class CaptchaServiceHttpClient extends defineService('zorun.website.captcha.CaptchaServiceHttpClient', {
  getKey: get<Open, Open>('/website/captcha/key'),
  exchange: post<Open, Failing<'INVALID_TOKEN' | 'EXPIRED_TOKEN' | 'LOW_SCORE'>>('/website/captcha'),
  checkClient: get<Open, Open>('/website/captcha/check-client'),
  checkLimit: get<Open, Open>('/website/captcha/check-limit'),
}) {}

type WhoisErrorCode = 'LIMIT_EXCEEDED' | 'UNKNOWN_ZONE' | 'INVALID_FQDN'
type CheckDomainErrorCode = WhoisErrorCode | 'UNSUPPORTED_FQDN'

export class DomainServiceHttpClient extends defineService('zorun.website.domain.DomainServiceHttpClient', {
  getZoneList: post<Open, Open>('/website/domain/zone/list'),
  checkDomain: get<{ fqdn: string }, Failing<CheckDomainErrorCode>>('/website/domain/check/{fqdn}'),
  checkDomainBatch: post<Open, Failing<CheckDomainErrorCode>>('/website/domain/check/batch'),
  lookupWhois: get<{ fqdn: string }, Failing<WhoisErrorCode>>('/website/domain/whois/{fqdn}'),
}) {}

export const Guide = names('GUIDE_UNSPECIFIED', 'REZERVNOE_KOPIROVANIE_INFRASTRUKTURY')
type CaptchaError = 'CAPTCHA_REQUIRED' | 'INVALID_CAPTCHA_TOKEN'

export class FormServiceHttpClient extends defineService('zorun.website.form.FormServiceHttpClient', {
  submitFz152: post<Open, Failing<CaptchaError>>('/website/form/fz152'),
  submitGrantApplication: post<Open, Failing<CaptchaError>>('/website/form/grant'),
  submitFeedback: post<Open, Failing<CaptchaError>>('/website/form/feedback'),
  submitAiGatewayRequest: post<Open, Failing<CaptchaError>>('/website/form/ai-gateway'),
  submitGuideRequest: post<Open & { guide?: keyof typeof Guide }, Failing<CaptchaError>>('/website/form/guide'),
  checkGuideAccess: post<Open & { guide?: keyof typeof Guide }, Open>('/website/form/guide/access'),
}) {}

export interface WebsitePage {
  title?: string
  /** Markup of the web site. */
  content?: string
}
interface SearchRequest extends Open {
  order_by?: { key: 'DATE' | 'POPULARITY' | 'TITLE'; direction: 'DESC' | 'ASC' }
}

export class PagesServiceHttpClient extends defineService('zorun.website.pages.PagesServiceHttpClient', {
  browse: get<{ language: string; path: string }, { page?: WebsitePage }>('/website/pages/browser'),
  search: post<SearchRequest, Open>('/website/pages/search'),
  getSearchSuggestions: post<Open, Open>('/website/pages/search/suggestions'),
  getRecommendedPages: get<{ page_uuid: string }, Open>('/website/pages/{page_uuid}/recommended'),
  getCategoryTree: get<Open, Open>('/website/pages/category'),
  getTags: get<Open, Open>('/website/pages/tag'),
  like: put<{ page_uuid: string }, Open>('/website/pages/{page_uuid}/like'),
  hit: post<{ page_uuid: string }, Open>('/website/pages/{page_uuid}/hit'),
}) {}

export class PartnerServiceHttpClient extends defineService('zorun.website.partner.PartnerServiceHttpClient', {
  getReferrerInfo: get<{ token: string }, Open>('/website/partner/referrer/{token}'),
}) {}

export const PlanGroup = names('SHARED_HOSTING', 'VIP_HOSTING', 'BITRIX_HOSTING', 'VPS', 'DEDICATED_SERVER')
export const HostingType = names('SHARED', 'VIP', 'BITRIX', 'FREE')
export const DedicatedConfigType = names('DEFAULT', 'CUSTOM')
export const AdditionalOptionPeriod = names('DAY', 'MONTH', 'YEAR')
export const NetworkDriveStorageClass = names('NVME', 'HDD')
export const AiModelTextLocale = names('LANGUAGE_UNSPECIFIED', 'RU', 'EN')
export const AiModelTagClass = names('CLASS_UNSPECIFIED', 'RECOMMENDED', 'EXPERIMENTAL')
export const AiModelParameterControl = names('CONTROL_UNSPECIFIED', 'NONE', 'NUMBER', 'SLIDER', 'SELECT')

type AiError = 'UNEXPECTED_ERROR'
type OrderServerErrorCode = 'INVALID_EMAIL' | 'INVALID_PHONE' | CaptchaError

export class ServicesServiceHttpClient extends defineService('zorun.website.services.ServicesServiceHttpClient', {
  getPlanList: get<Open, Open>('/website/services/plan'),
  getVpsImageList: get<Open, Open>('/website/services/vps/image'),
  getVpsSoftwareList: get<Open, Open>('/website/services/vps/software'),
  getVpsPublicIpInfo: get<Open, Open>('/website/services/vps/public-ip'),
  getVpsConfiguratorInfo: get<Open, Open>('/website/services/vps/configurator/info'),
  getVpsConfiguratorCalculation: get<Open, Failing<'TEMPORARILY_UNAVAILABLE'>>(
    '/website/services/vps/configurator/calculation',
  ),
  getK8sConfiguratorInfo: get<Open, Failing<'INTERNAL_ERROR' | 'SERVICE_UNAVAILABLE'>>(
    '/website/services/k8s/configurator/info',
  ),
  getK8sConfiguratorCalculation: get<Open, Failing<'TEMPORARILY_UNAVAILABLE'>>(
    '/website/services/k8s/configurator/calculation',
  ),
  getNetworkDriveConfiguratorInfo: get<Open, Open>('/website/services/network-drive/configurator/info'),
  getNetworkDriveConfiguratorCalculation: get<Open, Failing<'TEMPORARILY_UNAVAILABLE'>>(
    '/website/services/network-drive/configurator/calculation',
  ),
  getAdditionalOptionList: get<Open, Open>('/website/services/option'),
  getCmsList: get<Open, Open>('/website/services/cms'),
  getSslList: get<Open, Open>('/website/services/ssl'),
  orderServer: post<Open, Failing<OrderServerErrorCode>>('/website/services/server'),
  getCloudRegionList: get<Open, Open>('/website/services/cloud/region'),
  getAiModelDeveloperList: get<Empty, Failing<AiError>>('/website/services/ai/developer'),
  getAiModelTagList: get<Empty, Failing<AiError>>('/website/services/ai/tag'),
  getAiModelList: get<Open, Failing<AiError>>('/website/services/ai/model'),
  getAiModelFullInfo: get<{ id: string }, Failing<AiError | 'NEED_TO_SPECIFY_ARGUMENTS' | 'MODEL_NOT_FOUND'>>(
    '/website/services/ai/model/{id}',
  ),
}) {}

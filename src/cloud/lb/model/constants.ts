export const LB_NAME_MAX_LENGTH = 25
export const LB_DESCRIPTION_MAX_LENGTH = 40
export const LB_GROUP_NAME_MAX_LENGTH = 40
export const LB_TARGET_NAME_MAX_LENGTH = 40
export const LB_GENERATED_NAME_MAX_LENGTH = 25

export const LB_NAME_PATTERN = /^[\p{L}\d _-]+$/u
export const LB_DIGITS_ONLY_PATTERN = /^\d+$/

export const LB_NEW_IPV4_VALUE = 'new:ipv4'
export const LB_BALANCER_LIST_LIMIT = 100
export const LB_TABLE_ITEMS_PER_PAGE = 10
export const LB_DEFAULT_REGION = 'ru1'
export const LB_DEFAULT_LISTEN_PORT = 80
export const LB_DEFAULT_TARGET_PORT = 8080
export const LB_DEFAULT_HEALTH_INTERVAL_SEC = 10
export const LB_DEFAULT_HEALTH_TIMEOUT_SEC = 5
export const LB_STATISTIC_REFRESH_MS = 60_000
export const LB_DEFAULT_LIMITS = { max_balancers: 10, reserved_listen_port: [22] }

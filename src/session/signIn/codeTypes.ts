/** How a second-factor code reaches the customer. */
export enum TwoFactorSendType {
  Sms,
  Email,
  Totp,
}

/** Where a recovery code is sent. */
export enum ContactCodeType {
  Sms = 'sms',
  Email = 'email',
}

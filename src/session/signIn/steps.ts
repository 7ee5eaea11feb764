/** The steps of the sign-in screen; the page alone decides which one comes next. */
export enum LoginStep {
  SignIn,
  ForgetPassword,
  ExpiredPassword,
  TwoFactor,
  NewPassword,
  Selfie,
  UnverifiedPhone,
  RestoreAccess,
}

/** What the customer has typed so far. A step works on its own copy and hands changes back to the page. */
export interface LoginModel {
  login: string
  password: string
  /** The second factor's code. */
  code: string
  saveMe: boolean
}

/** Contacts of an account as the server shows them to somebody who is not signed in: partly hidden. */
export interface HiddenContacts {
  email: string
  phone: string
}

/** A code that was sent to the customer and has been checked. */
export interface CheckedCode {
  code: string
  codeId: number
}

export enum PhoneVerificationMode {
  None = 'none',
  AddPhone = 'addPhone',
  ChangePhone = 'changePhone',
}

export default {
  contact_support: 'Support',
  title: 'Settings',
  invalid_password: 'Incorrect password',
  invalid_password_message: 'The password is not correct. Try again.',
} as const;

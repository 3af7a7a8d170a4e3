export default {
  invalid_password: 'Incorrect password, try again.',
} as const;

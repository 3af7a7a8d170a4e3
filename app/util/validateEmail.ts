export const validateEmail = (email: string): boolean => /^[^\s@]{1,64}@[^\s@]{1,190}\.[^\s@.]{1,60}$/.test(email);

export { createForgotPasswordNavDetails } from './reset/navigationDetails';

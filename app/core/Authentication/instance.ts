import { AuthenticationService } from './AuthenticationService';

export const Authentication = new AuthenticationService();

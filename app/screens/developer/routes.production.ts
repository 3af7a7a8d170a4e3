import type * as Developer from './routes';

export const DEVELOPER_SCREENS: typeof Developer.DEVELOPER_SCREENS = {};
export const DeveloperOptions: typeof Developer.DeveloperOptions = () => [];

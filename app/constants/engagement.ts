export const BANNER_EVENT_DISMISSED = 'Banner Dismissed';
export const BANNER_EVENT_PRESSED = 'Banner Pressed';

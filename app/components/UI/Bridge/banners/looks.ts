export const ERROR_BANNER_TW_CLASSNAME = 'border-l-4 border-error-default bg-error-muted pl-2';
export const WARNING_BANNER_TW_CLASSNAME = 'border-l-4 border-warning-default bg-warning-muted pl-2';

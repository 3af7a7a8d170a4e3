export const ERROR_BANNER_TW_CLASSNAME = 'border-l-4 border-error-default bg-error-muted pl-2';

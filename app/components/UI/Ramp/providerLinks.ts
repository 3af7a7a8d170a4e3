import type { RampsProvider } from '@nembra/ramps-controller';
import { PROVIDER_LINKS } from '~/constants/on-ramp';

export const getProviderSupportUrl = (provider: Pick<RampsProvider, 'links'> | null | undefined): string | undefined =>
  toWebPage(provider?.links?.find(({ name }) => name === PROVIDER_LINKS.SUPPORT)?.url);

/** An address that a service has named, if it is that of a web page. No other is opened, or offered. */
export const toWebPage = (url: string | undefined): string | undefined =>
  url && /^https?:\/\//i.test(url) ? url : undefined;

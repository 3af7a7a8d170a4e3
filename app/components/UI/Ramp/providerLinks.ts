import type { RampsProvider } from '@nembra/ramps-controller';
import { PROVIDER_LINKS } from '~/constants/on-ramp';

export const getProviderSupportUrl = (provider: Pick<RampsProvider, 'links'> | null | undefined): string | undefined =>
  toWebPage(provider?.links?.find(({ name }) => name === PROVIDER_LINKS.SUPPORT)?.url);

/** Returns an address from a service only if it is a web page. Any other is neither opened nor shown. */
export const toWebPage = (url: string | undefined): string | undefined =>
  url && /^https?:\/\//i.test(url) ? url : undefined;

import type { RampsProvider } from '@nembra/ramps-controller';
import { PROVIDER_LINKS } from '~/constants/on-ramp';

export const getProviderSupportUrl = (provider: Pick<RampsProvider, 'links'> | null | undefined): string | undefined =>
  provider?.links?.find(({ name }) => name === PROVIDER_LINKS.SUPPORT)?.url;

import type { IconName } from '@nembra/design-system';
import { NOTIFICATION_SECTIONS, type NotificationSection } from '@nembra/notification-services-controller';
import type { TextKey } from '~/locales/i18n';
import { selectSocialLeaderboardEnabled } from '~/selectors/socialLeaderboard';
import type { RootState } from '~/store/types';

export type SectionEntry = {
  type: NotificationSection;
  title: TextKey;
  description: TextKey;
  iconName: IconName;
  selectIsVisible?: (state: RootState) => boolean;
};

const { WALLET_ACTIVITY, PRICE_ALERTS, PERPS, SOCIAL_AI, AGENTIC_CLI, MARKETING } = NOTIFICATION_SECTIONS;

/** The topics of notifications, in the order of the settings. */
export const SECTIONS: readonly SectionEntry[] = [
  {
    type: WALLET_ACTIVITY,
    title: 'app_settings.notifications_opts.wallet_activity_title',
    description: 'app_settings.notifications_opts.wallet_activity_desc',
    iconName: 'Wallet',
  },
  {
    type: PRICE_ALERTS,
    title: 'app_settings.notifications_opts.price_alerts_title',
    description: 'app_settings.notifications_opts.price_alerts_desc',
    iconName: 'TrendUp',
  },
  {
    type: PERPS,
    title: 'app_settings.notifications_opts.perps_title',
    description: 'app_settings.notifications_opts.perps_desc',
    iconName: 'Candlestick',
  },
  {
    type: SOCIAL_AI,
    title: 'app_settings.notifications_opts.social_ai_title',
    description: 'app_settings.notifications_opts.social_ai_desc',
    iconName: 'People',
    selectIsVisible: selectSocialLeaderboardEnabled,
  },
  {
    type: AGENTIC_CLI,
    title: 'app_settings.notifications_opts.agentic_cli_title',
    description: 'app_settings.notifications_opts.agentic_cli_desc',
    iconName: 'Code',
  },
  {
    type: MARKETING,
    title: 'app_settings.notifications_opts.marketing_title',
    description: 'app_settings.notifications_opts.marketing_desc',
    iconName: 'Megaphone',
  },
];

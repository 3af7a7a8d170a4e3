import { useThemeColors } from '@nembra/design-system';
import Svg, { Path } from 'react-native-svg';
import { OnboardingCtaIds } from '~/constants/onboarding';
import { AuthConnection } from '~/core/OAuthService';
import { socialProviders } from '~/platform/build-settings';
import { OnboardingSheetSelectorIDs as IDs } from '../testIds';

export const PROVIDERS = {
  [AuthConnection.Google]: {
    name: 'Google',
    ctaId: OnboardingCtaIds.SOCIAL_LOGIN_GOOGLE,
    testID: IDs.GOOGLE_LOGIN_BUTTON,
    mark: 'M12.48 10.92v3.28h7.84c-.24 1.84-.853 3.187-1.787 4.133-1.147 1.147-2.933 2.4-6.053 2.4-4.827 0-8.6-3.893-8.6-8.72s3.773-8.72 8.6-8.72c2.6 0 4.507 1.027 5.907 2.347l2.307-2.307C18.747 1.44 16.133 0 12.48 0 5.867 0 .307 5.387.307 12s5.56 12 12.173 12c3.573 0 6.267-1.173 8.373-3.36 2.16-2.16 2.84-5.213 2.84-7.667 0-.76-.053-1.467-.173-2.053H12.48z',
  },
  [AuthConnection.Apple]: {
    name: 'Apple',
    ctaId: OnboardingCtaIds.SOCIAL_LOGIN_APPLE,
    testID: IDs.APPLE_LOGIN_BUTTON,
    mark: 'M12.152 6.896c-.948 0-2.415-1.078-3.96-1.04-2.04.027-3.91 1.183-4.961 3.014-2.117 3.675-.546 9.103 1.519 12.09 1.013 1.454 2.208 3.09 3.792 3.039 1.52-.065 2.09-.987 3.935-.987 1.831 0 2.35.987 3.96.948 1.637-.026 2.676-1.48 3.676-2.948 1.156-1.688 1.636-3.325 1.662-3.415-.039-.013-3.182-1.221-3.22-4.857-.026-3.04 2.48-4.494 2.597-4.559-1.429-2.09-3.623-2.324-4.39-2.376-2-.156-3.675 1.09-4.61 1.09zM15.53 3.83c.843-1.012 1.4-2.427 1.245-3.83-1.207.052-2.662.805-3.532 1.818-.78.896-1.454 2.338-1.273 3.714 1.338.104 2.715-.688 3.559-1.701',
  },
  [AuthConnection.Telegram]: {
    name: 'Telegram',
    ctaId: OnboardingCtaIds.SOCIAL_LOGIN_TELEGRAM,
    testID: IDs.TELEGRAM_LOGIN_BUTTON,
    mark: 'M11.944 0A12 12 0 0 0 0 12a12 12 0 0 0 12 12 12 12 0 0 0 12-12A12 12 0 0 0 12 0a12 12 0 0 0-.056 0zm4.962 7.224c.1-.002.321.023.465.14a.506.506 0 0 1 .171.325c.016.093.036.306.02.472-.18 1.898-.962 6.502-1.36 8.627-.168.9-.499 1.201-.82 1.23-.696.065-1.225-.46-1.9-.902-1.056-.693-1.653-1.124-2.678-1.8-1.185-.78-.417-1.21.258-1.91.177-.184 3.247-2.977 3.307-3.23.007-.032.014-.15-.056-.212s-.174-.041-.249-.024c-.106.024-1.793 1.14-5.061 3.345-.48.33-.913.49-1.302.48-.428-.008-1.252-.241-1.865-.44-.752-.245-1.349-.374-1.297-.789.027-.216.325-.437.893-.663 3.498-1.524 5.83-2.529 6.998-3.014 3.332-1.386 4.025-1.627 4.476-1.635z',
  },
} as const;

/** Whether this build is configured for a login with the provider. */
export const isProviderKnown = (connection: AuthConnection): boolean =>
  Boolean(socialProviders[connection].loginUrl && socialProviders[connection].clientId);

export function ProviderMark({ connection, size = 20 }: { connection: AuthConnection; size?: number }) {
  const colors = useThemeColors();
  return (
    <Svg width={size} height={size} viewBox="0 0 24 24">
      <Path d={PROVIDERS[connection].mark} fill={colors['text-default']} />
    </Svg>
  );
}

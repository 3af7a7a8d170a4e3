import { Box, ProgressRuler } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { analytics } from '~/util/analytics';
import { isVornDistribution } from '~/util/vorn';

const STEPS = ['password', 'inviter', 'phrase', 'confirmation', 'usageData'] as const;

/** The progress of creating a new wallet, shown at the end of the top bar. */
export function SetupProgress({ step, isSocial = false }: { step: (typeof STEPS)[number]; isSocial?: boolean }) {
  const isLeftOut = {
    inviter: !isVornDistribution(),
    // With a social login, the user does not write down the recovery phrase.
    phrase: isSocial,
    confirmation: isSocial,
    usageData: analytics.isEnabled(),
  };
  const steps = STEPS.filter((name) => name === step || !isLeftOut[name as keyof typeof isLeftOut]);
  const number = steps.indexOf(step) + 1;
  return (
    <Box twClassName="w-32">
      <ProgressRuler
        progress={number / steps.length}
        size="sm"
        fields={steps.length}
        ticksPerField={5}
        accessibilityLabel={strings('onboarding.step', { number, count: steps.length })}
      />
    </Box>
  );
}

import { Box, ProgressRuler } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { isVornDistribution } from '~/util/vorn';

const STEPS = ['password', 'inviter', 'phrase', 'confirmation'] as const;

/** How far the making of a new wallet has come, for the end of a screen's bar. */
export function SetupProgress({ step }: { step: (typeof STEPS)[number] }) {
  const steps = STEPS.filter((name) => name !== 'inviter' || isVornDistribution());
  const number = steps.indexOf(step) + 1;
  return (
    <Box twClassName="w-32">
      <ProgressRuler
        progress={number / steps.length}
        fields={steps.length}
        ticksPerField={5}
        accessibilityLabel={strings('onboarding.step', { number, count: steps.length })}
      />
    </Box>
  );
}

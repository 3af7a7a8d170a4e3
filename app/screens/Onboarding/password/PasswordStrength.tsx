import { Box, FontWeight, ProgressRuler, Text, TextColor, TextVariant } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import {
  getPasswordStrength,
  getPasswordStrengthWord,
  MAX_PASSWORD_STRENGTH,
  MIN_PASSWORD_LENGTH,
  passwordRequirementsMet,
} from '~/util/password';

export function PasswordStrength({ password, testID }: { password: string; testID: string }) {
  const isLongEnough = passwordRequirementsMet(password);
  const score = isLongEnough ? getPasswordStrength(password) : 0;
  const word = getPasswordStrengthWord(score);
  const wordText = isLongEnough ? strings(`choose_password.strength_${word}`) : '';
  return (
    <Box twClassName="mt-1 gap-1">
      <ProgressRuler
        progress={score / MAX_PASSWORD_STRENGTH}
        size="sm"
        fields={8}
        ticksPerField={8}
        tone={word === 'weak' ? 'warning' : 'primary'}
        accessibilityLabel={strings('choose_password.strength')}
        accessibilityValueText={wordText}
      />
      <Box twClassName="flex-row justify-between gap-4">
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="shrink">
          {strings('choose_password.must_be_at_least', { number: MIN_PASSWORD_LENGTH })}
        </Text>
        <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium} testID={testID}>
          {wordText}
        </Text>
      </Box>
    </Box>
  );
}

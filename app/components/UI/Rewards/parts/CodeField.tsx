import { Icon, IconColor, IconSize, Input, Spinner } from '@nembra/design-system';
import { useSelector } from 'react-redux';
import { LabeledField } from '~/component-library/components/Form/LabeledField';
import { RewardsDiscountBadge, VipIcon } from '~/components/UI/RewardsBadge';
import { strings } from '~/locales/i18n';
import { selectVipProgramEnabled } from '~/selectors/featureFlagController/rewards';
import type { CodeCheck } from '../hooks/useReferralCodeCheck';

type CodeFieldProps = {
  label: string;
  placeholder?: string;
  code: string;
  onChange(code: string): void;
  check: CodeCheck;
  /** The programme's error for this code. */
  error?: string;
  isDisabled?: boolean;
  testID: string;
};

/** A field for a referral or bonus code, which shows at once whether the code exists. */
export function CodeField({ label, placeholder, code, onChange, check, error, isDisabled, testID }: CodeFieldProps) {
  const isWrong = check.status === 'invalid';
  const problem = error ?? (isWrong ? strings('rewards.code.unknown') : undefined);
  return (
    <LabeledField label={label} error={problem} errorTestID={`${testID}-error`}>
      <Input
        value={code}
        onChangeText={onChange}
        placeholder={placeholder}
        autoCapitalize="characters"
        autoCorrect={false}
        maxLength={32}
        isDisabled={isDisabled}
        isError={problem !== undefined}
        endAccessory={<CodeIndicator check={check} />}
        accessibilityLabel={label}
        testID={testID}
      />
    </LabeledField>
  );
}

function CodeIndicator({ check: { status, isVipCode } }: { check: CodeCheck }) {
  const hasVip = useSelector(selectVipProgramEnabled);
  if (status === 'checking') return <Spinner />;
  if (status === 'valid') {
    return hasVip && isVipCode ? (
      <RewardsVipReferralTag />
    ) : (
      <Icon
        name="Confirmation"
        size={IconSize.Lg}
        color={IconColor.SuccessDefault}
        accessibilityLabel={strings('rewards.code.valid')}
      />
    );
  }
  return status === 'invalid' ? (
    <Icon
      name="Error"
      size={IconSize.Lg}
      color={IconColor.ErrorDefault}
      accessibilityLabel={strings('rewards.code.unknown')}
    />
  ) : null;
}

export function RewardsVipReferralTag() {
  return (
    <RewardsDiscountBadge
      startIcon={<VipIcon />}
      label={strings('rewards.vip.referral_tag')}
      testID="vip-referral-tag"
    />
  );
}

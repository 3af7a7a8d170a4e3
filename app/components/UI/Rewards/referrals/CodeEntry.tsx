import { Button, ButtonVariant, useTailwind } from '@nembra/design-system';
import { useCallback, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { useIsMounted } from '~/hooks/useIsMounted';
import { strings } from '~/locales/i18n';
import { selectRewardsSubscriptionId } from '~/selectors/rewards';
import { useCodeCheck } from '../hooks/useReferralCodeCheck';
import { useRewardsToast } from '../hooks/useRewardsToast';
import { CodeField } from '../parts/CodeField';
import { handleRewardsErrorMessage } from '../utils/handleRewardsErrorMessage';

type CodeEntryProps = {
  kind: 'referral' | 'bonus';
  /** The initial text of the field. */
  initialCode?: string;
  onApplied(): void;
};

/** Applies a referral or a bonus code. A refused code stays in its field, with the reason. */
export function CodeEntry({ kind, initialCode = '', onApplied }: CodeEntryProps) {
  const tw = useTailwind();
  const isMounted = useIsMounted();
  const subscriptionId = useSelector(selectRewardsSubscriptionId);
  const { showToast, RewardsToastOptions } = useRewardsToast();
  const [code, setCode] = useState(initialCode);
  const [error, setError] = useState<string>();
  const [isApplying, setIsApplying] = useState(false);

  const validate = useCallback(
    async (typed: string): Promise<{ valid: boolean; isVipCode?: boolean }> => {
      const messenger = EngineHolder.controllerMessenger;
      if (kind === 'referral') return messenger.call('RewardsController:validateReferralCode', typed);
      return { valid: await messenger.call('RewardsController:validateBonusCode', typed, subscriptionId ?? '') };
    },
    [kind, subscriptionId],
  );
  const check = useCodeCheck(code, validate);

  const apply = async () => {
    if (!subscriptionId || isApplying) return;
    setIsApplying(true);
    setError(undefined);
    const action =
      kind === 'referral' ? 'RewardsController:applyReferralCode' : ('RewardsController:applyBonusCode' as const);
    try {
      await EngineHolder.controllerMessenger.call(action, code.trim(), subscriptionId);
      showToast(RewardsToastOptions.success(strings(`rewards.code.${kind}_applied`)));
      if (isMounted.current) setCode('');
      onApplied();
    } catch (failure) {
      if (isMounted.current) setError(handleRewardsErrorMessage(failure));
    } finally {
      if (isMounted.current) setIsApplying(false);
    }
  };

  return (
    <View style={tw('gap-3')}>
      <CodeField
        label={strings(`rewards.code.${kind}_label`)}
        code={code}
        onChange={(text) => {
          setCode(text);
          setError(undefined);
        }}
        check={check}
        error={error}
        isDisabled={isApplying}
        testID={`rewards-${kind}-code`}
      />
      {check.status === 'valid' || check.status === 'unknown' ? (
        <Button
          variant={ButtonVariant.Secondary}
          isFullWidth
          isLoading={isApplying}
          onPress={apply}
          testID={`rewards-${kind}-code-apply`}
        >
          {strings('rewards.code.apply')}
        </Button>
      ) : null}
    </View>
  );
}

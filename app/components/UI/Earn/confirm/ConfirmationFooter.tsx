/*
 * Shows the links to the terms and risks above the two buttons that end the review. The action
 * picks one of two creators from the stake context, which StakeConfirmationView supplies through
 * StakeSDKProvider. useStakeRequest runs the chosen creator and provides the loading and failure
 * state for the button and the banner.
 */
import { BannerAlert, BannerAlertSeverity, Button, ButtonRow, TextButton, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { HelpLinks, POOLED_STAKING_FAQ_URL } from '~/constants/urls';
import { strings } from '~/locales/i18n';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { openHelpLink } from '~/util/openHelpLink';
import { useStakeContext } from '../staking/StakeContext';
import { useStakeRequest } from './useStakeRequest';

/**
 * A constant and a type share this name, so it works both as a value and in annotations. The
 * values are plain strings and can travel as route params.
 */
export const FooterButtonGroupActions = { STAKE: 'STAKE', UNSTAKE: 'UNSTAKE' } as const;
export type FooterButtonGroupActions = (typeof FooterButtonGroupActions)[keyof typeof FooterButtonGroupActions];

export type ConfirmationFooterProps = { /** Decimal text. */ valueWei: string; action: FooterButtonGroupActions };

export function ConfirmationFooter({ valueWei, action }: ConfirmationFooterProps) {
  const tw = useTailwind();
  return (
    <View style={tw('gap-3')}>
      <View style={tw('flex-row flex-wrap justify-center gap-4')}>
        <TextButton onPress={() => openHelpLink(HelpLinks.TERMS_OF_USE)}>{strings('stake.confirm.terms')}</TextButton>
        <TextButton onPress={() => openHelpLink(POOLED_STAKING_FAQ_URL)}>{strings('stake.confirm.risks')}</TextButton>
      </View>
      <FooterButtonGroup valueWei={valueWei} action={action} />
    </View>
  );
}

/** Cancel, and a button that adds the transaction for the user to confirm. */
function FooterButtonGroup({ valueWei, action }: ConfirmationFooterProps) {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const { createPooledStakingDeposit, createPooledStakingUnstake } = useStakeContext();
  // Undefined when no EVM account is selected.
  const owner = useSelector(selectSelectedAccountGroupEvmInternalAccount)?.address;
  const { request, isRequesting, hasFailed } = useStakeRequest();
  // Anything other than STAKE counts as unstaking. Both creators are called with the amount as
  // text and the owner's address.
  const create = action === FooterButtonGroupActions.STAKE ? createPooledStakingDeposit : createPooledStakingUnstake;
  const goOn = () => {
    // Without an owner a press does nothing. The creation is passed as a function, so it starts
    // inside the request, and a failure reaches the user through hasFailed rather than through the
    // promise, which isn't awaited.
    if (owner) void request(() => create(valueWei, owner));
  };
  return (
    <View style={tw('gap-3')}>
      {hasFailed ? <BannerAlert severity={BannerAlertSeverity.Danger} description={strings('stake.failed')} /> : null}
      <ButtonRow>
        <Button isFullWidth variant="secondary" onPress={goBack} testID="stake-confirmation-cancel-button">
          {strings('stake.confirm.cancel')}
        </Button>
        <Button isFullWidth isLoading={isRequesting} onPress={goOn} testID="stake-confirmation-continue-button">
          {strings('stake.confirm.continue')}
        </Button>
      </ButtonRow>
    </View>
  );
}

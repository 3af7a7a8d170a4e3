/*
 * Shows the button that creates the next account group of one wallet, and measures each creation
 * with a performance trace. A press starts the trace, asks the account service for the new group
 * and reports its id to the parent; a failure is logged and shown as a toast. Whether a trace is
 * open is kept at module level, outside the component, because the exported function that abandons
 * it is called from elsewhere.
 */
import {
  FontWeight,
  Icon,
  IconColor,
  Spinner,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  toast,
  useTailwind,
} from '@nembra/design-system';
import { useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { selectEntropySourceOfWallet } from '~/selectors/accountTreeController';
import { AppLogger } from '~/util/logger';
import { endTrace, TraceName, TraceOperation, trace } from '~/util/trace';
import { AccountListBottomSheetSelectorsIDs } from '../testIds';
import { useAccountsOperationsLoadingStates } from './useAccountsOperationsLoadingStates';

const creationTrace = { name: TraceName.CreateMultichainAccount, op: TraceOperation.AccountUi };
/**
 * Shared by all footers, and true from the start of a trace until the first call that ends it.
 */
let isTracing = false;

/** Ends the performance trace of an account creation whose screen closed too early. */
export function abandonCreateMultichainAccountTrace(): void {
  endCreationTrace({ abandoned: true });
}

/**
 * The first caller wins. If the screen closes during a creation, the trace ends as abandoned, and
 * the later success or failure finds the flag cleared and does nothing. This also makes it
 * harmless to abandon when no trace is open.
 */
function endCreationTrace(data: Record<string, unknown>): void {
  if (isTracing) endTrace({ name: creationTrace.name, data });
  isTracing = false;
}

/** Adds the next account to a wallet. */
export function AccountListFooter({
  walletId,
  onAccountCreated,
  testID = AccountListBottomSheetSelectorsIDs.ACCOUNT_LIST_ADD_BUTTON_ID,
}: {
  walletId: string;
  onAccountCreated?: (accountGroupId: string) => void;
  testID?: string;
}) {
  const tw = useTailwind();
  const entropySource = useSelector(selectEntropySourceOfWallet(walletId));
  // This message comes from account operations in general, not from this button. It is shown at
  // the end of the row and does not disable it.
  const { loadingMessage } = useAccountsOperationsLoadingStates();
  const [isAdding, setIsAdding] = useState(false);
  // A wallet without an entropy source cannot derive another account, so it gets no button. The
  // return stands after the hooks to keep their order fixed.
  if (!entropySource) return null;

  const addAccount = async () => {
    // Disables the button and shows the spinner, so a second press cannot start another creation
    // meanwhile.
    setIsAdding(true);
    trace(creationTrace);
    isTracing = true;
    try {
      const { MultichainAccountService } = EngineHolder.context;
      const group = await MultichainAccountService.createNextMultichainAccountGroup({ entropySource });
      // Ended before the callback runs, so the parent's work, such as scrolling or navigating, is
      // not measured and an abandon call it causes has no effect.
      endCreationTrace({ success: true });
      onAccountCreated?.(group.id);
    } catch (error) {
      endCreationTrace({ success: false });
      AppLogger.error(error, 'An account could not be added');
      toast({ title: strings('multichain_accounts.add_account_failed'), severity: 'danger' });
    } finally {
      // Runs after failures too, so that the user can try again.
      setIsAdding(false);
    }
  };

  return (
    <Touchable
      testID={testID}
      isDisabled={isAdding}
      onPress={addAccount}
      style={tw('min-h-14 flex-row items-center gap-4 rounded-xl', isAdding && 'opacity-50')}
      pressedStyle={tw('opacity-70')}
    >
      <View style={tw('h-10 w-10 items-center justify-center rounded-xl bg-primary-muted')}>
        {isAdding ? <Spinner /> : <Icon name="Add" color={IconColor.PrimaryDefault} />}
      </View>
      <Text color={TextColor.PrimaryDefault} fontWeight={FontWeight.Medium} twClassName="flex-1">
        {strings(isAdding ? 'multichain_accounts.adding_account' : 'multichain_accounts.add_account')}
      </Text>
      {loadingMessage ? (
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {loadingMessage}
        </Text>
      ) : null}
    </Touchable>
  );
}

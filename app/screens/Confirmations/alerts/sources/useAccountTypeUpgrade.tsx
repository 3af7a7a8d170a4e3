/*
 * Builds one informational alert when a transaction upgrades the account's type along with
 * something else. The change is read from the transaction's metadata, and the result is an empty
 * list whenever the upgrade needs no mention. The alert sits on the account type row and links to
 * a help page.
 */
import { Text, TextButton } from '@nembra/design-system';
import { HelpLinks } from '~/constants/urls';
import { strings } from '~/locales/i18n';
import { openHelpLink } from '~/util/openHelpLink';
import { readAccountTypeChange } from '../../accountType/readAccountTypeChange';
import { useIsOwnBatch } from '../../request/useIsOwnBatch';
import { useTransactionMetadataRequest } from '../../request/useTransactionMetadataRequest';
import { AccountTypeUpgradeAlertTestIds } from '../../testIds';
import { type Alert, AlertKeys, RowAlertKey, Severity } from '../types';

/** Warns of an account upgrade that the user did not ask for, because it comes with another request. */
export function useAccountTypeUpgrade(): Alert[] {
  const isOwnBatch = useIsOwnBatch();
  const change = readAccountTypeChange(useTransactionMetadataRequest());
  // An upgrade that is the whole request is left out here, as are downgrades and the wallet's own
  // batches.
  if (!change || change.isDowngrade || change.isAlone || isOwnBatch) return [];
  // Used twice, because `content` takes the place of `message` in the sheet and so has to repeat
  // the text above the link.
  const message = strings('alert_system.upgrade_account.message');
  return [
    {
      key: AlertKeys.AccountTypeUpgrade,
      field: RowAlertKey.AccountTypeUpgrade,
      severity: Severity.Info,
      title: strings('alert_system.upgrade_account.title'),
      message,
      content: (
        <>
          <Text>{message}</Text>
          <TextButton
            twClassName="self-start"
            onPress={() => openHelpLink(HelpLinks.SMART_ACCOUNTS)}
            testID={AccountTypeUpgradeAlertTestIds.LEARN_MORE_BUTTON}
          >
            {strings('alert_system.upgrade_account.learn_more')}
          </TextButton>
        </>
      ),
    },
  ];
}

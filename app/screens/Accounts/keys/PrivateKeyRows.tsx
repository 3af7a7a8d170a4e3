/*
 * Lists the networks of the exported accounts and lets the user copy a key or open it in a sheet.
 * Each row carries its account's id and key: copying takes the key from the row, while showing
 * stores the id and looks the key up again in `keys`. Both copy buttons end in `copyKey`, which
 * reports the result by toast. The keys belong to the parent, so nothing here outlives its
 * unmounting.
 */
import { Button, FontFamily, Screen, Text, toast, useTailwind } from '@nembra/design-system';
import type { InternalAccount } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { MultichainAddressRow } from '~/component-library/components/MultichainAccounts/MultichainAddressRow';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { ScreenshotDeterrent } from '~/components/UI/RecoveryPhrase';
import { strings } from '~/locales/i18n';
import { selectNetworkConfigurationsByCaipChainId } from '~/selectors/networkController';
import { ClipboardHelper } from '~/util/clipboard';
import { listGroupAddresses } from '../addresses/listGroupAddresses';
import { PrivateKeyListIds as ids } from '../testIds';

export type PrivateKeyRowsProps = {
  accounts: readonly InternalAccount[];
  /** Private keys by account id. */
  keys: ReadonlyMap<string, string>;
  /**
   * Built by the parent, so that the same warning appears before and after unlocking.
   */
  banner: ReactNode;
};

/** A row for each network. A key is drawn only after the user asks to see it. */
export function PrivateKeyRows({ accounts, keys, banner }: PrivateKeyRowsProps) {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const networks = useSelector(selectNetworkConfigurationsByCaipChainId);
  // Holds the account id and not the key itself, so that no second copy of a secret is kept in
  // state.
  const [shownId, setShownId] = useState<string>();
  // Falsy when no row was chosen, when the id is not in the map, or when the key is an empty
  // string. The sheet stays closed in all three cases.
  const shownKey = shownId && keys.get(shownId);
  const copyLabel = strings('multichain_accounts.private_key_list.copy');
  // The passkey export stores an empty string where it got no key, and such an account yields no
  // rows instead of a row that copies nothing. An account with addresses on three networks yields
  // three rows that share one id and one key.
  const rows = accounts.flatMap((account) => {
    const key = keys.get(account.id);
    return key
      ? listGroupAddresses({ accounts: [account], networks }).map((row) => ({ row, id: account.id, key }))
      : [];
  });

  // The sheet breaks the key into lines of 16 characters: `0x` and 64 hex digits make 66, so four
  // full lines and one of two. Copying uses the unbroken `shownKey`. The sheet's button swallows
  // the rejection of `copyKey`, because the toast has already told the user; a row passes the
  // promise on to `MultichainAddressRow`.
  return (
    <View style={tw('flex-1')}>
      <ScreenshotDeterrent />
      <Screen onBack={goBack} backButtonProps={{ testID: ids.GO_BACK }}>
        <PageTitle
          title={strings('multichain_accounts.private_key_list.title')}
          description={strings('multichain_accounts.private_key_list.description')}
        />
        {banner}
        <View testID={ids.LIST}>
          {rows.map(({ row, id, key }) => (
            <MultichainAddressRow
              key={row.chainId}
              {...row}
              copyParams={{ callback: () => copyKey(key), accessibilityLabel: copyLabel }}
              icons={[
                {
                  name: 'Eye',
                  testId: ids.SHOW_BUTTON,
                  accessibilityLabel: strings('account_actions.show_private_key'),
                  callback: () => setShownId(id),
                },
              ]}
            />
          ))}
        </View>
      </Screen>
      {shownKey ? (
        <TitledSheet
          title={strings('import_private_key.label')}
          onClose={() => setShownId(undefined)}
          footer={
            <Button
              isFullWidth
              variant="secondary"
              startIconName="Copy"
              onPress={() => copyKey(shownKey).catch(() => undefined)}
            >
              {copyLabel}
            </Button>
          }
        >
          <Text
            testID={ids.PRIVATE_KEY}
            fontFamily={FontFamily.Mono}
            twClassName="rounded-xl bg-section p-4 text-center"
          >
            {shownKey.match(/.{1,16}/g)?.join('\n')}
          </Text>
        </TitledSheet>
      ) : null}
    </View>
  );
}

/** Shows a toast on success and on failure; rejects when the clipboard fails. */
async function copyKey(key: string): Promise<void> {
  // Throwing again after the toast skips the success toast below and lets the caller know that
  // nothing was copied.
  await ClipboardHelper.setStringExpire(key).catch((error) => {
    toast({ title: strings('multichain_accounts.private_key_list.copy_failed'), severity: 'danger' });
    throw error;
  });
  toast({ title: strings('multichain_accounts.private_key_list.copied'), hasNoTimeout: false });
}

/*
 * Lets the user rename an account group. The input works on a local copy of the name, and nothing
 * reaches the AccountTreeController until save is pressed or the keyboard's done key is used. The
 * helper rename turns each refusal into a text key, which the screen keeps as its error state and
 * translates when it renders. A successful rename closes the screen.
 */
import type { AccountGroupObject } from '@nembra/account-tree-controller';
import { Button, Input, Screen } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { useSelector } from 'react-redux';
import { LabeledField } from '~/component-library/components/Form/LabeledField';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { EngineHolder } from '~/core/Engine/holder';
import { strings, type TextKey } from '~/locales/i18n';
import { selectAccountGroupById } from '~/selectors/accountTreeController';
import type { RootState } from '~/store/types';
import { AppLogger } from '~/util/logger';
import { useParams } from '~/util/navigation/navUtils';
import { trackAccountRenamed } from '../analytics';
import { EditAccountNameIds as ids } from '../testIds';

export function EditMultichainAccountName() {
  const { goBack } = useNavigation();
  const { groupId } = useParams<{ groupId: string }>();
  const group = useSelector((state: RootState) => selectAccountGroupById(state, groupId));
  // The stored name is read on the first render alone, so a later change of the group in the store
  // doesn't overwrite what the user is typing.
  const [name, setName] = useState(group?.metadata.name ?? '');
  const [error, setError] = useState<TextKey>();
  const label = strings('account_details.name');

  function save(): void {
    // Without a group there is nothing to rename, and pressing save has no effect.
    if (!group) return;
    const refusal = rename(group, name);
    // Set before the check so that a success also clears an earlier error. A refusal leaves the
    // screen open with the typed name in place.
    setError(refusal);
    if (refusal) return;
    goBack();
    trackAccountRenamed(group);
  }

  return (
    <Screen
      testID={ids.EDIT_ACCOUNT_NAME_CONTAINER}
      onBack={goBack}
      backButtonProps={{ testID: ids.BACK_BUTTON }}
      footer={
        <Button isFullWidth testID={ids.SAVE_BUTTON} onPress={save}>
          {strings('multichain_accounts.edit_account_name.save')}
        </Button>
      }
    >
      <PageTitle
        title={strings('multichain_accounts.edit_account_name.title')}
        description={strings('multichain_accounts.edit_account_name.description')}
      />
      <LabeledField label={label} error={error && strings(error)}>
        <Input
          testID={ids.ACCOUNT_NAME_INPUT}
          accessibilityLabel={label}
          autoFocus
          selectTextOnFocus
          returnKeyType="done"
          isError={error !== undefined}
          value={name}
          onChangeText={(text) => {
            setName(text);
            // The error belongs to the text that was submitted, so it goes away with the first
            // change.
            setError(undefined);
          }}
          onSubmitEditing={save}
        />
      </LabeledField>
    </Screen>
  );
}

/** Returns the reason if the name is refused. */
function rename({ id }: AccountGroupObject, name: string): TextKey | undefined {
  // A name made of spaces trims to an empty string and is refused before the controller is called.
  if (!name.trim()) return 'multichain_accounts.edit_account_name.error_empty_name';
  try {
    EngineHolder.context.AccountTreeController.setAccountGroupName(id, name);
    return undefined;
  } catch (error) {
    // The duplicate is recognised by the wording of the controller's error, so this text must keep
    // matching that message. Otherwise a duplicate would be logged and reported as a general
    // failure.
    if (String(error).includes('name already exists'))
      return 'multichain_accounts.edit_account_name.error_duplicate_name';
    AppLogger.error(error, 'An account could not be renamed');
    return 'multichain_accounts.edit_account_name.error';
  }
}

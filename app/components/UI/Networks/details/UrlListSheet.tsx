import {
  type BottomSheetRef,
  Button,
  ButtonIcon,
  HelpText,
  IconColor,
  ListItem,
  useTailwind,
} from '@nembra/design-system';
import { type ReactNode, useRef, useState } from 'react';
import { View } from 'react-native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import { NetworkDetailsViewSelectorsIDs as ids } from '../testIds';
import type { NetworkForm } from './networkForm';

export type UrlSheetProps = {
  form: NetworkForm;
  /** Resolves to false if the change is rejected. */
  onCommit: (form: NetworkForm) => Promise<boolean>;
  onClose: () => void;
};

export type UrlRow = {
  url: string;
  title: string;
  description?: string;
  isSelected: boolean;
  /** The form with this entry as the default. */
  selected: NetworkForm;
  /** The form without this entry; undefined if it cannot be deleted. */
  deleted?: NetworkForm;
};

type UrlListSheetProps = Omit<UrlSheetProps, 'form'> & {
  title: string;
  addLabel: string;
  failureText: string;
  rows: UrlRow[];
  /** The input fields for a new entry. */
  children: ReactNode;
  canSubmit: boolean;
  /** Resolves to the form with the new entry, or to an error text. */
  checkNewEntry: () => Promise<NetworkForm | string>;
  onAdded: () => void;
  testIDs: { add: string; error: string };
};

/** A list of addresses with one default, and a button that opens the fields for a new one. */
export function UrlListSheet({ rows, children, onCommit, onClose, testIDs, ...props }: UrlListSheetProps) {
  const tw = useTailwind();
  const sheet = useRef<BottomSheetRef>(null);
  const hasList = rows.length > 0;
  const [isAdding, setIsAdding] = useState(!hasList);
  const [isLoading, setIsLoading] = useState(false);
  const [error, setError] = useState<string>();
  const close = () => sheet.current?.onCloseBottomSheet();

  function showFields(areShown: boolean): void {
    setError(undefined);
    setIsAdding(areShown);
  }

  async function commit(change: NetworkForm | Promise<NetworkForm | string>, onDone?: () => void): Promise<void> {
    setError(undefined);
    setIsLoading(true);
    const next = await change;
    if (typeof next === 'string') setError(next);
    else if (await onCommit(next)) onDone?.();
    else setError(props.failureText);
    setIsLoading(false);
  }

  const handleFormSubmit = () =>
    commit(props.checkNewEntry(), () => {
      props.onAdded();
      if (hasList) showFields(false);
      else close();
    });

  return (
    <TitledSheet
      ref={sheet}
      title={isAdding ? props.addLabel : props.title}
      isInteractable={!isLoading}
      onBack={isAdding && hasList && !isLoading ? () => showFields(false) : undefined}
      onClose={onClose}
      footer={
        <>
          {error ? (
            <HelpText testID={testIDs.error} severity="danger">
              {error}
            </HelpText>
          ) : null}
          {isAdding ? (
            <Button
              isFullWidth
              testID={ids.SHEET_SUBMIT_BUTTON}
              isDisabled={!props.canSubmit}
              isLoading={isLoading}
              onPress={handleFormSubmit}
            >
              {strings('networks.add')}
            </Button>
          ) : (
            <Button isFullWidth testID={testIDs.add} variant="secondary" onPress={() => showFields(true)}>
              {props.addLabel}
            </Button>
          )}
        </>
      }
    >
      {isAdding ? (
        <View style={tw('gap-5')}>{children}</View>
      ) : (
        // The button stands beside the row, because a screen reader cannot reach a button within a button.
        rows.map(({ url, selected, deleted, ...row }) => (
          <View key={url} style={tw('flex-row items-center gap-4')}>
            <View style={tw('flex-1')}>
              <ListItem {...row} onPress={() => commit(selected, close)} />
            </View>
            {deleted ? (
              <ButtonIcon
                iconName="Trash"
                iconProps={{ color: IconColor.IconAlternative }}
                accessibilityLabel={strings('networks.delete_url', { name: row.title })}
                isDisabled={isLoading}
                onPress={() => commit(deleted)}
              />
            ) : null}
          </View>
        ))
      )}
    </TitledSheet>
  );
}

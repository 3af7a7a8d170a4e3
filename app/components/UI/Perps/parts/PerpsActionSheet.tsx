/*
 * Lists the options as rows and reports the pressed one's action to the parent, without state of
 * its own. The type parameter ties the options to the handler.
 */
import { ActionListItem, type IconName } from '@nembra/design-system';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';

export type PerpsActionOption<Action extends string> = {
  /**
   * Also the row's React key, so it must be unique within a sheet.
   */
  action: Action;
  iconName: IconName;
  label: string;
  description?: string;
  testID?: string;
};

/** A sheet with a list of actions. The parent has to close it. */
export function PerpsActionSheet<Action extends string>({
  title,
  options,
  onSelectAction,
  onClose,
  testID,
}: {
  title: string;
  options: readonly PerpsActionOption<Action>[];
  onSelectAction: (action: Action) => void;
  onClose: () => void;
  testID: string;
}) {
  return (
    <TitledSheet title={title} goBack={onClose} testID={testID}>
      {options.map(({ action, ...option }) => (
        <ActionListItem key={action} {...option} onPress={() => onSelectAction(action)} />
      ))}
    </TitledSheet>
  );
}

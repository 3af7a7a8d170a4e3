import { useOneLine } from '../../useTextScale';
import { Icon } from '../Icon/Icon';
import { IconColor, type IconName, IconSize } from '../Icon/types';
import { ListItem, type ListItemProps, ListItemVariant } from './ListItem';

export type ActionListItemProps = Omit<ListItemProps, 'title'> & {
  label: string;
  iconName?: IconName;
  /** For actions that cannot be undone. */
  isDanger?: boolean;
};

/** One action in a list: an icon and a label. */
export function ActionListItem({ label, iconName, isDanger, ...props }: ActionListItemProps) {
  const color = isDanger ? IconColor.ErrorDefault : IconColor.IconDefault;
  const numberOfLines = useOneLine() && 3;
  return (
    <ListItem
      variant={props.description === undefined ? ListItemVariant.OneLine : ListItemVariant.TwoLines}
      isInteractive
      startAccessory={iconName ? <Icon name={iconName} size={IconSize.Lg} color={color} /> : undefined}
      // The label of an action is never cut.
      titleProps={{ numberOfLines, ...(isDanger && { color: 'error-default' }) }}
      descriptionProps={{ numberOfLines }}
      {...props}
      title={label}
    />
  );
}

import { FontWeight, Icon, IconColor, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { ScrollView } from 'react-native-gesture-handler';
import { describePermissions, type HeldPermission } from './describePermission';

const HEIGHT = 300;

/** What a Moxel asks for, in a frame that scrolls by itself. */
export function PermissionList({ permissions }: { permissions: Readonly<Record<string, HeldPermission>> }) {
  const tw = useTailwind();
  return (
    <View style={[tw('overflow-hidden rounded-xl border border-muted'), { maxHeight: HEIGHT }]}>
      <ScrollView nestedScrollEnabled persistentScrollbar>
        {describePermissions(permissions).map(({ name, title, description, iconName, isGrave }) => (
          <View key={name} style={tw('flex-row gap-4 px-4 py-4', isGrave && 'bg-warning-muted')}>
            <Icon name={iconName} color={isGrave ? IconColor.WarningDefault : IconColor.IconAlternative} />
            <View style={tw('flex-1 gap-1')}>
              <Text fontWeight={FontWeight.Medium}>{title}</Text>
              <Text variant={TextVariant.BodySm} color={isGrave ? TextColor.TextDefault : TextColor.TextAlternative}>
                {description}
              </Text>
            </View>
          </View>
        ))}
      </ScrollView>
    </View>
  );
}

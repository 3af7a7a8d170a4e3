import { FontWeight, ListItem, Text, TextButton, TextColor, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { EngineHolder } from '~/core/Engine/holder';
import { stripMoxelPrefix } from '~/core/Moxels';
import { strings } from '~/locales/i18n';

/** The Moxels that a site may call; access to each can be revoked separately. */
export function CallableMoxels({ origin, moxels }: { origin: string; moxels: { id: string; name: string }[] }) {
  const tw = useTailwind();
  return (
    <View style={tw('pt-2')}>
      <Text fontWeight={FontWeight.Medium} accessibilityRole="header">
        {strings('permissions.moxels_to_call')}
      </Text>
      {moxels.map(({ id, name }) => (
        <ListItem
          key={id}
          title={name}
          description={stripMoxelPrefix(id)}
          endAccessory={
            <TextButton
              textProps={{ color: TextColor.ErrorDefault }}
              onPress={() => EngineHolder.context.MoxelController.disconnectOrigin(origin, id)}
              accessibilityLabel={strings('remote_apps.disconnect_app', { app: name })}
            >
              {strings('permissions.disconnect')}
            </TextButton>
          }
        />
      ))}
    </View>
  );
}

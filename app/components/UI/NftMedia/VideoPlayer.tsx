import { Spinner, useTailwind } from '@nembra/design-system';
import { useState } from 'react';
import { View } from 'react-native';
import { Video } from '~/platform/video';
import { NftMediaTestIds } from './testIds';

/** The video of an NFT, with a loading indicator. */
export function VideoPlayer({ url, label, onError }: { url: string; label: string; onError(): void }) {
  const tw = useTailwind();
  const [isLoading, setLoading] = useState(true);
  return (
    <View style={[tw('h-full w-full'), { minHeight: 10 }]} testID={NftMediaTestIds.VIDEO}>
      <Video
        url={url}
        accessibilityLabel={label}
        onReady={() => setLoading(false)}
        onError={onError}
        style={tw('h-full w-full')}
      />
      {isLoading ? (
        <View pointerEvents="none" style={tw('absolute inset-0 items-center justify-center')}>
          <Spinner />
        </View>
      ) : null}
    </View>
  );
}

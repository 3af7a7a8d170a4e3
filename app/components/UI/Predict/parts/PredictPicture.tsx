import { Icon, IconColor, ImageOrSvg, useTailwind } from '@nembra/design-system';
import { memo, useState } from 'react';
import { View } from 'react-native';

/** The picture of a market, or an icon of the same size if it cannot be loaded. */
export const PredictPicture = memo(function PredictPicture({ image, size = 40 }: { image?: string; size?: number }) {
  const tw = useTailwind();
  const [failed, setFailed] = useState<string>();
  return (
    <View
      aria-hidden
      style={[tw('items-center justify-center overflow-hidden rounded-xl bg-muted'), { width: size, height: size }]}
    >
      {image && image !== failed ? (
        <ImageOrSvg key={image} src={{ uri: image }} width={size} height={size} onError={() => setFailed(image)} />
      ) : (
        <Icon name="Predictions" color={IconColor.IconAlternative} />
      )}
    </View>
  );
});

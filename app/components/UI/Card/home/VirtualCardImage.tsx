import { memo } from 'react';
import { type CardDrawingProps, CardFace } from './CardFace';

/** The virtual card, in blue with the product's ruler. */
export const VirtualCardImage = memo(function VirtualCardImage(props: CardDrawingProps) {
  return (
    <CardFace
      {...props}
      background={['#2535A6', '#1A2472', '#0C1136']}
      ticks="#8E9BFF"
      bars={['#97A5FF', '#FFFFFF']}
      markAt={{ x: 600, top: 0, height: 370 }}
    />
  );
});

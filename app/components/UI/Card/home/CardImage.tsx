/*
 * Picks the drawing by card type and passes all other props through unchanged, adding only the
 * paleness that follows from the status.
 */
import { CardStatus, CardType } from '@nembra/card-controller';
import type { CardDrawingProps } from './CardFace';
import { MetalCardImage } from './MetalCardImage';
import { VirtualCardImage } from './VirtualCardImage';

type CardImageProps = Omit<CardDrawingProps, 'hasLowerOpacity'> & { type: CardType; status: CardStatus };

/** Draws a card. One that cannot pay is pale. */
export function CardImage({ type, status, ...props }: CardImageProps) {
  const drawing = { ...props, hasLowerOpacity: status === CardStatus.FROZEN || status === CardStatus.BLOCKED };
  if (type === CardType.VIRTUAL) return <VirtualCardImage {...drawing} />;
  // Physical and metal cards share one drawing, and a type outside these three draws nothing.
  return type === CardType.PHYSICAL || type === CardType.METAL ? <MetalCardImage {...drawing} /> : null;
}

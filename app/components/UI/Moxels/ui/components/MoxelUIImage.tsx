/*
 * Draws an image from an https URL or from SVG markup, and a placeholder icon for everything else
 * and for whatever failed to load. Phones draw markup with SvgXml, while the web gets it as a data
 * URI in an ordinary image.
 */
import { Icon, IconColor, isSafeDrawing, useTailwind } from '@nembra/design-system';
import { useState } from 'react';
import { Image, Platform, View } from 'react-native';
import { SvgXml } from 'react-native-svg';

const LARGEST_DRAWING = 200_000;
const LARGEST_SIDE = 360;

export type MoxelUIImageProps = {
  /** SVG markup, or an image URL, which only a Moxel with network access may use. */
  value: string;
  alt?: string;
  borderRadius?: number;
  width?: number;
  height?: number;
};

export function MoxelUIImage({ value, alt, borderRadius = 0, width, height }: MoxelUIImageProps) {
  const tw = useTailwind();
  // Holds the value that failed, not a flag, so a different value gets its own attempt.
  const [failed, setFailed] = useState<string>();
  // A missing side copies the other, and 64 stands in if both are missing. A width of 500 alone
  // gives 360 by 360.
  const side = { width: toSide(width ?? height ?? 64), height: toSide(height ?? width ?? 64) };
  const isPicture = /^https:\/\//i.test(value);
  const isDrawing = isSelfContained(value);
  if (failed === value || !(isPicture || isDrawing)) {
    return (
      <View style={[tw('items-center justify-center bg-muted'), side, { borderRadius }]} aria-label={alt}>
        <Icon name="Image" color={IconColor.IconAlternative} />
      </View>
    );
  }
  const fail = () => setFailed(value);
  return (
    <View
      style={{ ...side, borderRadius, overflow: 'hidden' }}
      role={alt ? 'img' : undefined}
      aria-label={alt}
      aria-hidden={!alt}
    >
      {isDrawing && Platform.OS !== 'web' ? (
        <SvgXml xml={value} {...side} onError={fail} />
      ) : (
        <Image
          source={{ uri: isDrawing ? `data:image/svg+xml,${encodeURIComponent(value)}` : value }}
          style={side}
          resizeMode="contain"
          onError={fail}
        />
      )}
    </View>
  );
}

/** Whether the SVG loads nothing from outside: a request would reveal when the user looks at it. */
export function isSelfContained(markup: string): boolean {
  // The length is tested first, so that no pattern runs over huge markup. An XML declaration may
  // precede the svg tag.
  if (markup.length > LARGEST_DRAWING || !/^\s*(<\?xml[^>]*>\s*)?<svg[\s>]/i.test(markup)) return false;
  if (!isSafeDrawing(markup)) return false;
  // References may point only within the drawing: url(#a) passes, url(https:...) does not. "<!"
  // also rules out comments, doctypes and CDATA.
  return !/<(image|foreignObject|script|style|!)|href\s*=(?!\s*["']?#)|url\((?!\s*["']?#)/i.test(markup);
}

const toSide = (side: number) => Math.min(side, LARGEST_SIDE);

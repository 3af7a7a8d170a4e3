import { memo, type ReactNode } from 'react';
import { View, type ViewProps } from 'react-native';
import { useTailwind } from '../../classes/useTailwind';
import { FontWeight } from '../../fonts/fontFace';
import { layout } from '../../tokens/layout';
import { useIsTextEnlarged } from '../../useTextScale';
import { TextOrChildren } from '../Box/TextOrChildren';
import type { Steps } from '../Box/types';
import { TextColor, type TextProps, TextVariant } from '../Text/types';

/** `OneLine` has the height of a setting, `TwoLines` that of a holding with its picture. */
export const ContentVariant = { OneLine: 'one-line', TwoLines: 'two-lines' } as const;
export type ContentVariant = (typeof ContentVariant)[keyof typeof ContentVariant];

export type ContentProps = ViewProps & {
  variant?: ContentVariant;
  /** The picture at the start. */
  avatar?: ReactNode;
  startAccessory?: ReactNode;
  /** Between what stands at the start and the text, in steps of 4 points. */
  accessoryGap?: Steps;
  title?: ReactNode;
  titleProps?: Partial<TextProps>;
  titleEndAccessory?: ReactNode;
  description?: ReactNode;
  descriptionProps?: Partial<TextProps>;
  descriptionEndAccessory?: ReactNode;
  /** The figure that belongs to the title. */
  value?: ReactNode;
  valueProps?: Partial<TextProps>;
  subvalue?: ReactNode;
  subvalueProps?: Partial<TextProps>;
  endAccessory?: ReactNode;
  twClassName?: string;
};

/** More than any figure needs. Whoever makes a token can give it a symbol without end, which may hide nothing else. */
const MOST_OF_ROW = '62%';

/** A picture, two texts at the start and two figures at the end. The figures are never cut: the words give way. */
export const Content = memo(function Content({
  variant = ContentVariant.TwoLines,
  avatar,
  startAccessory,
  accessoryGap = 4,
  title,
  titleProps,
  titleEndAccessory,
  description,
  descriptionProps,
  descriptionEndAccessory,
  value,
  valueProps,
  subvalue,
  subvalueProps,
  endAccessory,
  twClassName,
  style,
  ...props
}: ContentProps) {
  const tw = useTailwind();
  // Enlarged text needs the whole width: the figures then stand below the words, and nothing is cut.
  const isStacked = useIsTextEnlarged();
  const isTwoLines = variant === ContentVariant.TwoLines;
  const whole = isStacked && { numberOfLines: undefined };
  const numberOfLines = isStacked ? undefined : 1;
  const strong = { variant: TextVariant.BodyMd, fontWeight: FontWeight.Medium, numberOfLines };
  const quiet = { variant: TextVariant.BodySm, color: TextColor.TextAlternative, numberOfLines };
  const shrink = { flexShrink: 1, minWidth: 0 };
  const hasValues = value !== undefined || subvalue !== undefined;

  return (
    <View
      {...props}
      style={[
        tw('flex-row items-center py-2', twClassName),
        { minHeight: isTwoLines ? layout.row : layout.button, gap: accessoryGap * layout.step },
        style,
      ]}
    >
      {avatar ? <View>{avatar}</View> : null}
      {startAccessory ? <View>{startAccessory}</View> : null}
      <View style={[tw('flex-1', !isStacked && 'flex-row items-center'), { gap: isStacked ? 4 : 16 }]}>
        <View style={tw(isStacked ? '' : 'flex-1', !isTwoLines && !isStacked && 'flex-row items-center gap-2')}>
          <View style={tw('flex-row items-center gap-1.5 shrink')}>
            <TextOrChildren
              textProps={{ ...strong, numberOfLines: 2, ...titleProps, ...whole, style: [shrink, titleProps?.style] }}
            >
              {title}
            </TextOrChildren>
            {titleEndAccessory}
          </View>
          {description !== undefined ? (
            <View style={tw('flex-row items-center gap-1.5 shrink')}>
              <TextOrChildren
                textProps={{
                  ...quiet,
                  numberOfLines: hasValues ? 1 : 2,
                  ...descriptionProps,
                  ...whole,
                  style: [shrink, descriptionProps?.style],
                }}
              >
                {description}
              </TextOrChildren>
              {descriptionEndAccessory}
            </View>
          ) : null}
        </View>
        {hasValues ? (
          <View
            style={
              isStacked ? tw('flex-row flex-wrap items-baseline gap-x-3') : [tw('items-end'), { maxWidth: MOST_OF_ROW }]
            }
          >
            <TextOrChildren textProps={{ ...strong, ...valueProps }}>{value}</TextOrChildren>
            <TextOrChildren textProps={{ ...quiet, ...subvalueProps }}>{subvalue}</TextOrChildren>
          </View>
        ) : null}
      </View>
      {endAccessory ? <View>{endAccessory}</View> : null}
    </View>
  );
});

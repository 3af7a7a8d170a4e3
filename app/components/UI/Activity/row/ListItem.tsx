import { FontWeight, Text, TextColor, type TextProps, TextVariant, useTailwind } from '@nembra/design-system';
import { View, type ViewProps } from 'react-native';

const STRONG = { variant: TextVariant.BodyMd, fontWeight: FontWeight.Medium };
const QUIET = { variant: TextVariant.BodySm, color: TextColor.TextAlternative };

/** The building blocks for rows of an activity list. Styles passed by the caller take precedence. */
export const ListItem = Object.assign((props: ViewProps) => <Block classes="px-6" {...props} />, {
  Date: (props: TextProps) => <Text {...QUIET} fontWeight={FontWeight.Medium} twClassName="pb-1 pt-5" {...props} />,
  Content: (props: ViewProps) => <Block classes="min-h-18 flex-row items-center gap-4" {...props} />,
  Actions: (props: ViewProps) => <Block classes="pb-2 pl-14" {...props} />,
  Icon: (props: ViewProps) => <Block classes="h-10 w-10 items-center justify-center" {...props} />,
  Body: (props: ViewProps) => <Block classes="flex-1" {...props} />,
  Title: (props: TextProps) => <Text {...STRONG} {...props} />,
  Amounts: (props: ViewProps) => <Block classes="items-end" {...props} />,
  Amount: (props: TextProps) => <Text {...STRONG} {...props} />,
  FiatAmount: (props: TextProps) => <Text {...QUIET} {...props} />,
});

function Block({ classes, style, ...props }: ViewProps & { classes: string }) {
  const tw = useTailwind();
  return <View {...props} style={[tw(classes), style]} />;
}

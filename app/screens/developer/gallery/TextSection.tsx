/*
 * Prints the text variants, weights and colours by looping over the design system's enums, so a
 * new value shows up under its own name. Italic, mono and hidden text are added by hand.
 */
import { FontFamily, FontStyle, FontWeight, SensitiveText, Text, TextColor, TextVariant } from '@nembra/design-system';
import { Sample } from './Sample';

export function TextSection() {
  // A colour whose name ends in 'Inverse' gets a filled background, as it is meant for text on a
  // filled surface and would be hard to make out on the page itself. The test is case-sensitive.
  return (
    <>
      {Object.entries(TextVariant).map(([name, variant]) => (
        <Sample key={name} name={name}>
          <Text variant={variant}>Your 1,234.50 is safe</Text>
        </Sample>
      ))}
      <Sample name="Weights, italic, addresses">
        {Object.entries(FontWeight).map(([name, weight]) => (
          <Text key={name} fontWeight={weight}>
            {name} 0123456789
          </Text>
        ))}
        <Text fontStyle={FontStyle.Italic}>Italic 0123456789</Text>
        <Text fontFamily={FontFamily.Mono}>0x3f8A…91cE</Text>
      </Sample>
      <Sample name="Colours">
        {Object.entries(TextColor).map(([name, color]) => (
          <Text key={name} color={color} twClassName={name.endsWith('Inverse') ? 'bg-icon-default' : ''}>
            {name}
          </Text>
        ))}
      </Sample>
      <Sample name="Hidden">
        <SensitiveText isHidden>$12,739.98</SensitiveText>
        <SensitiveText>$12,739.98</SensitiveText>
      </Sample>
    </>
  );
}

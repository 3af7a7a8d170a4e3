/*
 * Shows header bars, titles, alert titles and an empty state in one column. Only the first search
 * header is live, through a single string of state; the remaining handlers are the shared nothing,
 * so back, close and cancel can be drawn and pressed without leaving the gallery.
 */
import {
  AvatarToken,
  Box,
  ButtonIcon,
  HeaderRoot,
  HeaderSearch,
  HeaderStandard,
  Icon,
  IconAlertSeverity,
  TabEmptyState,
  TitleAlert,
  TitleHub,
  TitleStandard,
  TitleSubpage,
} from '@nembra/design-system';
import { useState } from 'react';
import { Sample } from './Sample';
import { nothing } from './samples';

/**
 * The bars sit in a box with a negative side margin, which lets them reach past the column that
 * holds the titles below. One title is deliberately too long and has buttons on both sides, the
 * tightest case for a single line. Alert titles follow the library's severity values.
 */
export function HeaderSection() {
  // Holds the text of the first search header. The inline one below it keeps the value 'usd' and
  // ignores typing.
  const [text, setText] = useState('');
  return (
    <>
      <Box marginHorizontal={-6}>
        <HeaderStandard title="Send" onBack={nothing} />
        <HeaderStandard title="harbor.example" subtitle="wants to spend up to" onClose={nothing} />
        <HeaderStandard
          title="Ethereum"
          onBack={nothing}
          startAccessory={<AvatarToken name="Ethereum" size="sm" />}
          endAccessory={<ButtonIcon iconName="Star" accessibilityLabel="Watch" />}
        />
        <HeaderStandard
          title="A title that is much too long for one line of the bar"
          onBack={nothing}
          onClose={nothing}
        />
        <HeaderRoot title="Activity" endAccessory={<ButtonIcon iconName="Filter" accessibilityLabel="Filter" />} />
        <HeaderSearch placeholder="Search tokens" value={text} onChangeText={setText} onBack={nothing} />
        <HeaderSearch
          placeholder="Search"
          variant="inline"
          value="usd"
          onChangeText={nothing}
          onCancel={nothing}
          twClassName="mt-3"
        />
      </Box>
      <Box marginTop={6} />
      <Sample name="Titles">
        <TitleStandard title="Add a network" bottomLabel="It must answer as its chain ID says" />
        <TitleHub title="$1,306.72" bottomLabel="Earning 4.1% a year" />
        <TitleSubpage title="Ethereum" bottomLabel="ETH" startAccessory={<AvatarToken name="Ethereum" size="xl" />} />
      </Sample>
      {Object.values(IconAlertSeverity).map((severity) => (
        <Sample key={severity} name={severity}>
          <TitleAlert severity={severity} title="Remove this account?" />
        </Sample>
      ))}
      <Sample name="Nothing to list">
        <TabEmptyState
          icon={<Icon name="Activity" size="xl" color="icon-alternative" />}
          description="What you send and receive will stand here."
          actionButtonText="Receive"
          onAction={nothing}
          twClassName="self-center"
        />
      </Sample>
    </>
  );
}

/*
 * Draws the frame and the top part of the screen for one event: a plain header with a picture, a
 * game header with both teams, or a placeholder while the event loads. What they show comes in
 * through props, and nothing is fetched here. The only state is whether a picture failed to load,
 * and it stays inside the component that draws that picture. The frame takes the content as
 * children, so a screen can swap the placeholder for a header while the back button stays mounted.
 */
import {
  FontWeight,
  HeaderStandard,
  ImageOrSvg,
  Screen,
  Skeleton,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import type { NextVenueEvent, NextVenueTeam } from '@nembra/predict-controller';
import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import type { GamePresentation, Side, StatusLine } from './game';
import { PredictEventScreenTestIds as ids } from './testIds';

export function EventScreenLayout({ children, onBack }: { children: ReactNode; onBack: () => void }) {
  const tw = useTailwind();
  return (
    <Screen testID={ids.VIEW} header={<HeaderStandard onBack={onBack} backButtonProps={{ testID: ids.BACK }} />}>
      <View style={tw('gap-4')}>{children}</View>
    </Screen>
  );
}

export const EventTitle = ({ children }: { children: string }) => (
  <Text variant={TextVariant.PageHeading} accessibilityRole="header" testID={ids.TITLE}>
    {children}
  </Text>
);

/**
 * Takes a bare title because the event itself is not there yet. The two skeletons are grouped into
 * one accessible element, so a screen reader announces a single loading label.
 */
export function EventLoadingHeader({ title }: { title: string }) {
  const tw = useTailwind();
  return (
    <View style={tw('gap-4')}>
      <EventTitle>{title}</EventTitle>
      <View accessible accessibilityLabel={strings('predict.next.loading')} style={tw('gap-3')} testID={ids.LOADING}>
        <Skeleton height={96} />
        <Skeleton height={16} width="66%" />
      </View>
    </View>
  );
}

export function StandardEventHeader({ event: { title, subtitle, imageUrl } }: { event: NextVenueEvent }) {
  const tw = useTailwind();
  // Set by the picture's onError. The whole picture box then goes, so the title moves to the left
  // edge instead of standing beside an empty square.
  const [hasFailed, setFailed] = useState(false);
  return (
    <View style={tw('flex-row items-start gap-3')} testID={ids.STANDARD_HEADER}>
      {imageUrl && !hasFailed ? (
        <View aria-hidden style={tw('overflow-hidden rounded-xl')}>
          <ImageOrSvg
            key={imageUrl}
            src={{ uri: imageUrl }}
            width={48}
            height={48}
            onError={() => setFailed(true)}
            testID={ids.IMAGE}
          />
        </View>
      ) : null}
      <View style={tw('flex-1 gap-1')}>
        <EventTitle>{title}</EventTitle>
        {subtitle ? (
          <Text variant={TextVariant.BodyMd} color={TextColor.TextAlternative} testID={ids.SUBTITLE}>
            {subtitle}
          </Text>
        ) : null}
      </View>
    </View>
  );
}

type TeamProps = { team: NextVenueTeam; abbreviation: string; side: Side };

/**
 * Shows the abbreviation when the team has no logo address or the logo fails to load, so the
 * circle is not left empty. It is hidden from screen readers because GameTeam already announces
 * the team's name.
 */
function TeamLogo({ team: { logoUrl }, abbreviation, side }: TeamProps) {
  const tw = useTailwind();
  const [hasFailed, setFailed] = useState(false);
  return (
    <View
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      style={tw('h-12 w-12 items-center justify-center overflow-hidden rounded-full bg-muted')}
    >
      {logoUrl && !hasFailed ? (
        <ImageOrSvg
          key={logoUrl}
          src={{ uri: logoUrl }}
          width={48}
          height={48}
          imageProps={{ resizeMode: 'contain' }}
          onError={() => setFailed(true)}
          testID={ids.teamLogo(side)}
        />
      ) : (
        <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium} testID={ids.teamLogoFallback(side)}>
          {abbreviation}
        </Text>
      )}
    </View>
  );
}

/**
 * The score is taken out of the props so that the rest can go to TeamLogo unchanged. The checks
 * compare with undefined rather than testing for truth: a score of 0 is drawn and read out as
 * "name, 0", while a game without scores gives the name alone.
 */
export function GameTeam({ score, ...props }: TeamProps & { score?: number }) {
  const tw = useTailwind();
  const { team, side } = props;
  return (
    <View
      accessible
      accessibilityLabel={score === undefined ? team.name : `${team.name}, ${score}`}
      style={tw('flex-1 items-center gap-2')}
      testID={ids.team(side)}
    >
      <TeamLogo {...props} />
      {score === undefined ? null : (
        <Text variant={TextVariant.DisplayMd} testID={ids.teamScore(side)}>
          {score}
        </Text>
      )}
      <Text
        variant={TextVariant.BodySm}
        fontWeight={FontWeight.Medium}
        style={tw('text-center')}
        testID={ids.teamName(side)}
      >
        {team.name}
      </Text>
    </View>
  );
}

/**
 * The fixed width that does not shrink leaves the two teams, both flex-1, equal shares of the row,
 * so the status stays in the middle whatever the length of the names.
 */
export function GameStatus({ line: { label, metadata }, isLive }: { line: StatusLine; isLive: boolean }) {
  const tw = useTailwind();
  return (
    <View style={tw('w-24 shrink-0 items-center gap-1')}>
      <Text
        variant={TextVariant.BodySm}
        fontWeight={FontWeight.Medium}
        color={isLive ? TextColor.SuccessDefault : TextColor.TextAlternative}
        style={tw('text-center')}
        testID={ids.GAME_STATUS}
      >
        {label}
      </Text>
      {metadata ? (
        <Text
          variant={TextVariant.BodySm}
          color={TextColor.TextAlternative}
          style={tw('text-center')}
          testID={ids.GAME_METADATA}
        >
          {metadata}
        </Text>
      ) : null}
    </View>
  );
}

/**
 * Away stands on the left and home on the right. The side is set after the spread, so it wins over
 * a side in the team's own data; the test ids depend on it.
 */
export function GameEventHeader({ title, game }: { title: string; game: GamePresentation }) {
  const tw = useTailwind();
  return (
    <View style={tw('gap-4')} testID={ids.GAME_HEADER}>
      <EventTitle>{title}</EventTitle>
      <View style={tw('flex-row items-center rounded-2xl border border-muted p-4')}>
        <GameTeam {...game.teams.away} side="away" />
        <GameStatus line={game.status} isLive={game.isLive} />
        <GameTeam {...game.teams.home} side="home" />
      </View>
    </View>
  );
}

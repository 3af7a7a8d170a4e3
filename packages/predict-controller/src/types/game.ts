/** A team as the venue lists it. */
export type PredictSportTeam = {
  id?: string;
  name: string;
  abbreviation: string;
  league?: string;
  logo?: string;
  color?: string;
  alias?: string;
  record?: string;
};

export type PredictGameStatus = 'scheduled' | 'ongoing' | 'ended';

/** Sets in tennis, maps in esports. */
export type PredictGameScore = { away: number; home: number; raw: string };

export type PredictGame = {
  id: string;
  startTime: string;
  endTime?: string;
  status: PredictGameStatus;
  league: string;
  elapsed: string | null;
  period: string | null;
  score: PredictGameScore | null;
  /** The abbreviation of the team in possession of the ball, where the league reports it. */
  turn?: string;
  homeTeam: PredictSportTeam;
  awayTeam: PredictSportTeam;
};

/** Finds a team by its league and abbreviation. */
export type TeamLookup = (league: string, abbreviation: string) => PredictSportTeam | undefined;

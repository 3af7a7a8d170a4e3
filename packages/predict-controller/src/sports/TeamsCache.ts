import { usableEntries } from '@nembra/primitives';
import * as v from 'valibot';
import { POLYMARKET_PROVIDER_ID } from '../constants';
import { ensureError, isNetworkError } from '../errors';
import { fetchWithTimeout } from '../polymarket/fetchWithTimeout';
import { getPolymarketEndpoints, getPolymarketPlatform, log } from '../polymarket/platform';
import { RawTeamSchema } from '../polymarket/rawEvents';
import type { PredictSportTeam } from '../types/game';
import { getPolymarketTeamLeague, getPredictSportsLeagueFromTeamApi } from './leagues';

type TeamsByLeague = ReadonlyMap<string, readonly string[]>;

const TeamsSchema = usableEntries(RawTeamSchema);

/** The teams of the leagues, read once per process. After a failed request, the next call reads the missing ones. */
export class TeamsCache {
  static #instance: TeamsCache | undefined;
  readonly #cache = new Map<string, Map<string, PredictSportTeam>>();
  readonly #fullyLoadedLeagues = new Set<string>();
  readonly #loadingPromises = new Map<string, Promise<void>>();
  readonly #teamBatchLoadingPromises = new Map<string, Promise<void>>();

  static getInstance(): TeamsCache {
    TeamsCache.#instance ??= new TeamsCache();
    return TeamsCache.#instance;
  }

  getTeam(league: string, abbreviation: string): PredictSportTeam | undefined {
    return this.#cache.get(league)?.get(abbreviation.toLowerCase());
  }

  async ensureLeagueLoaded(league: string): Promise<void> {
    if (this.#fullyLoadedLeagues.has(league)) return;
    await share(this.#loadingPromises, league, async () => {
      const url = `${teamsUrl()}?${new URLSearchParams({ league: getPolymarketTeamLeague(league) })}`;
      const teams = await this.#fetchTeams(url, 'TeamsCache.ensureLeagueLoaded', league);
      if (!teams) return;
      this.#cache.set(league, new Map());
      for (const team of teams) this.#cacheTeam(league, team);
      this.#fullyLoadedLeagues.add(league);
    });
  }

  /** Loads the missing teams of a league. */
  ensureTeamsLoaded(league: string, abbreviations: readonly string[]): Promise<void> {
    return this.ensureTeamsLoadedBatch(new Map([[league, abbreviations]]));
  }

  /** Loads the missing teams of several leagues with one request. */
  async ensureTeamsLoadedBatch(needed: TeamsByLeague): Promise<void> {
    const missing = new Map(
      [...needed]
        .map(([league, abbreviations]) => [league, this.#getUncachedAbbreviations(league, abbreviations)] as const)
        .filter(([, abbreviations]) => abbreviations.length > 0)
        .sort(([one], [other]) => one.localeCompare(other)),
    );
    if (missing.size === 0) return;
    const key = [...missing].map(([league, abbreviations]) => `${league}:${abbreviations.join(',')}`).join('|');
    await share(this.#teamBatchLoadingPromises, key, async () => {
      const query = new URLSearchParams();
      for (const league of missing.keys()) query.append('league', getPolymarketTeamLeague(league));
      const abbreviations = [...new Set([...missing.values()].flat())];
      for (const abbreviation of [...abbreviations].sort()) query.append('abbreviation', abbreviation);
      const names = [...missing.keys()].join(',');
      const method = 'TeamsCache.ensureTeamsLoadedBatch';
      const teams = await this.#fetchTeams(`${teamsUrl()}?${query}`, method, names, abbreviations);
      for (const team of teams ?? []) {
        for (const league of resolveLeaguesForTeam(team, missing)) this.#cacheTeam(league, team);
      }
    });
  }

  #getUncachedAbbreviations(league: string, abbreviations: readonly string[]): string[] {
    const wanted = new Set(abbreviations.map((abbreviation) => abbreviation.toLowerCase()));
    return [...wanted].filter((abbreviation) => !this.getTeam(league, abbreviation));
  }

  #cacheTeam(league: string, team: PredictSportTeam): void {
    const teams = this.#cache.get(league) ?? new Map<string, PredictSportTeam>();
    this.#cache.set(league, teams.set(team.abbreviation.toLowerCase(), team));
  }

  async #fetchTeams(
    url: string,
    method: string,
    league: string,
    abbreviations?: string[],
  ): Promise<PredictSportTeam[] | undefined> {
    log(
      `[TeamsCache] Fetching teams for league: ${league}${abbreviations ? `, teams: ${abbreviations.join(', ')}` : ''}`,
    );
    const fail = (error: Error, statusCode?: number) => {
      log(`[TeamsCache] Error fetching teams for ${league}:`, error.message);
      if (isNetworkError(error)) return undefined;
      getPolymarketPlatform().reportError(error, {
        tags: { feature: 'predict', provider: POLYMARKET_PROVIDER_ID },
        context: {
          name: method,
          data: { league, ...(abbreviations && { abbreviations }), ...(statusCode && { statusCode }) },
        },
      });
      return undefined;
    };
    try {
      const response = await fetchWithTimeout(url);
      if (!response.ok) {
        return fail(new Error(`Failed to fetch teams for ${league}: ${response.status}`), response.status);
      }
      const teams = v.safeParse(TeamsSchema, JSON.parse(response.text));
      return teams.success ? teams.output : fail(new Error(`Invalid response format for ${league} teams`));
    } catch (error) {
      return fail(ensureError(error));
    }
  }
}

/** The requested leagues that a team belongs to. */
export function resolveLeaguesForTeam(team: PredictSportTeam, requested: TeamsByLeague): string[] {
  const leagues = [...requested.keys()];
  if (!team.league) {
    return leagues.filter((league) => requested.get(league)!.includes(team.abbreviation.toLowerCase()));
  }
  const own = getPredictSportsLeagueFromTeamApi(team.league);
  if (own && requested.has(own)) return [own];
  const name = team.league.toLowerCase();
  return leagues.filter((league) => getPolymarketTeamLeague(league).toLowerCase() === name);
}

const teamsUrl = () => `${getPolymarketEndpoints().GAMMA_API_ENDPOINT}/teams`;

/** Equal requests that run at the same time share one promise. */
function share(running: Map<string, Promise<void>>, key: string, load: () => Promise<void>): Promise<void> {
  const known = running.get(key);
  if (known) return known;
  const promise = load().finally(() => running.delete(key));
  running.set(key, promise);
  return promise;
}

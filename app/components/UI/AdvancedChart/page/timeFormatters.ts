/** Functions for the charts' scripts. The chart library itself would label its times in UTC, not in the phone's time. */
export const timeFormatters = `function formatTime(seconds, detail) {
    return new Intl.DateTimeFormat(config.locale, detail).format(new Date(seconds * 1000));
  }
  var CLOCK = { hour: '2-digit', minute: '2-digit', hourCycle: 'h23' };
  // The library marks where a year or month begins in UTC. In the west, it is still the one before then.
  var TICKS = [
    { year: 'numeric', timeZone: 'UTC' }, { month: 'short', timeZone: 'UTC' }, { month: 'short', day: 'numeric' },
    CLOCK, CLOCK
  ];
  function formatTick(time, kind) { return formatTime(time, TICKS[kind] || CLOCK); }
  function formatMoment(time) {
    return formatTime(time, { month: 'short', day: 'numeric', hour: '2-digit', minute: '2-digit', hourCycle: 'h23' });
  }`;

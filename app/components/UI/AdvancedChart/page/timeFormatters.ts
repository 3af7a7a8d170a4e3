/** Functions for the charts' scripts. The chart library itself would label its times in UTC, not in the phone's time. */
export const timeFormatters = `function formatTime(seconds, detail) {
    return new Intl.DateTimeFormat(config.locale, detail).format(new Date(seconds * 1000));
  }
  var CLOCK = { hour: '2-digit', minute: '2-digit', hourCycle: 'h23' };
  var TICKS = [{ year: 'numeric' }, { month: 'short' }, { month: 'short', day: 'numeric' }, CLOCK, CLOCK];
  function formatTick(time, kind) { return formatTime(time, TICKS[kind] || CLOCK); }
  function formatMoment(time) {
    return formatTime(time, { month: 'short', day: 'numeric', hour: '2-digit', minute: '2-digit', hourCycle: 'h23' });
  }`;

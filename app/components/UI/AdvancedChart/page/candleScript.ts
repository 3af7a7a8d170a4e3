import { timeFormatters } from './timeFormatters';

/**
 * Script of the simple chart's page. It accepts CLEAR_DATA, SET_CANDLESTICK_DATA and UPDATE_LAST_CANDLE, and sends
 * CHART_READY, CROSSHAIR and ERROR.
 */
export const candleScript = `function (config) {
  var library = window.LightweightCharts;
  var colors = config.colors;
  var candles = [];
  function send(message) { window.ReactNativeWebView.postMessage(JSON.stringify(message)); }
  function toPoint(one) {
    return { time: Math.floor(one.time / 1000), open: one.open, high: one.high, low: one.low, close: one.close };
  }
  ${timeFormatters}
  var chart = library.createChart(document.getElementById('chart'), {
    autoSize: true,
    layout: { background: { color: colors.background }, textColor: colors.text, fontSize: 12 },
    grid: { vertLines: { visible: false }, horzLines: { color: colors.grid } },
    rightPriceScale: { borderVisible: false, entireTextOnly: true },
    // Between fixed edges the outermost dates move inwards, where they would be cut off.
    timeScale: {
      borderVisible: false, timeVisible: true, fixLeftEdge: true, fixRightEdge: true, tickMarkFormatter: formatTick
    },
    crosshair: { mode: library.CrosshairMode.Magnet },
    handleScroll: { vertTouchDrag: false },
    localization: { timeFormatter: formatMoment }
  });
  var series = chart.addSeries(library.CandlestickSeries, {
    upColor: colors.successColor, wickUpColor: colors.successColor, downColor: colors.errorColor,
    wickDownColor: colors.errorColor, borderVisible: false, priceLineColor: colors.currentPriceColor
  });
  function fitPrecision() {
    var last = candles[candles.length - 1].close;
    var decimals = Math.min(8, Math.max(0, 4 - Math.floor(Math.log10(last))));
    series.applyOptions({ priceFormat: { type: 'price', precision: decimals, minMove: Math.pow(10, -decimals) } });
  }
  var takers = {
    CLEAR_DATA: function () { candles = []; series.setData([]); },
    SET_CANDLESTICK_DATA: function (message) {
      candles = message.data.candles.slice();
      fitPrecision();
      series.setData(candles.map(toPoint));
      var count = candles.length;
      chart.timeScale().setVisibleLogicalRange({ from: count - Math.min(count, message.visibleCandleCount), to: count + 1 });
    },
    UPDATE_LAST_CANDLE: function (message) {
      message.candles.forEach(function (one) {
        while (candles.length && candles[candles.length - 1].time >= one.time) candles.pop();
        candles.push(one);
        series.update(toPoint(one));
      });
    }
  };
  window.addEventListener('message', function (event) {
    try {
      var message = typeof event.data === 'string' ? JSON.parse(event.data) : undefined;
      if (message && takers.hasOwnProperty(message.type)) takers[message.type](message);
    } catch (error) { send({ type: 'ERROR', message: String(error && error.message || error) }); }
  });
  chart.subscribeCrosshairMove(function (point) {
    var found = point.time === undefined ? undefined : candles.find(function (one) {
      return Math.floor(one.time / 1000) === point.time;
    });
    send({ type: 'CROSSHAIR', bar: found || null });
  });
  document.addEventListener('click', function (event) {
    if (event.target.closest && event.target.closest('a[href]')) event.preventDefault();
  }, true);
  send({ type: 'CHART_READY' });
}`;

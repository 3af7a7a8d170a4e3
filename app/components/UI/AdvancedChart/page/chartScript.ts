import { timeFormatters } from './timeFormatters';

/**
 * Script of the advanced chart's page, in syntax that old web views support. It accepts RESET, SET_OHLCV_DATA,
 * REALTIME_UPDATE, SET_THEME_COLORS, SET_PRICE_LINES, SET_TIME_MARKERS, FOCUS_TIME, PULSE_MARKER and SET_CHART_OPTIONS,
 * and sends CHART_READY, CROSSHAIR, FIRST_RENDER, OPEN_LINK and ERROR.
 */
export const chartScript = `function (config) {
  var library = window.LightweightCharts;
  var root = document.getElementById('chart');
  var colors = config.colors;
  var options = { chartType: 'candles', movingAverages: [] };
  var bars = [];
  var lines = [], drawnLines = [];
  var marks = [], markLayer;
  var hasRendered = false;
  var startedAt = Date.now();
  var chart, main, volume, averages = [];
  var PALETTE = ['#e8a33d', '#8a63d2', '#2aa7b8', '#d1608f'];

  function send(message) {
    window.ReactNativeWebView.postMessage(JSON.stringify(message));
  }
  function guard(work) {
    return function (input) {
      try { work(input); } catch (error) { send({ type: 'ERROR', message: String(error && error.message || error) }); }
    };
  }

  function withMark(text) { return text.replace('.', config.decimalMark); }
  // The axis asks for many prices with every frame, and a formatter takes long to make.
  var writers = {};
  function write(price, decimals) {
    writers[decimals] = writers[decimals] || new Intl.NumberFormat(config.locale, {
      minimumFractionDigits: decimals, maximumFractionDigits: decimals
    });
    return writers[decimals].format(price);
  }
  function formatPrice(price) {
    var size = Math.abs(price);
    if (!(size > 0)) return '0';
    if (size >= 1000) return write(price, size >= 10000 ? 0 : 1);
    if (size >= 1) return write(price, 2);
    var zeros = -Math.floor(Math.log10(size)) - 1;
    if (zeros < 4 || !config.useSubscriptPriceFormat) return withMark(price.toFixed(zeros + 4));
    var rounded = Math.round(size * Math.pow(10, zeros + 4));
    // 0.000099999 is rounded up to one zero less.
    if (rounded >= 10000) zeros -= 1;
    var digits = String(rounded).replace(/0+$/, '');
    var small = String(zeros).replace(/[0-9]/g, function (digit) { return '₀₁₂₃₄₅₆₇₈₉'[digit]; });
    return (price < 0 ? '-' : '') + withMark('0.0') + small + digits;
  }
  function formatVolume(volume) {
    var steps = [[1e12, 'T'], [1e9, 'B'], [1e6, 'M'], [1e3, 'K']];
    for (var at = 0; at < steps.length; at++) {
      if (volume >= steps[at][0]) return Math.round(volume / steps[at][0]) + steps[at][1];
    }
    return String(Math.round(volume));
  }
  ${timeFormatters}

  chart = library.createChart(root, {
    autoSize: true,
    layout: {
      background: { color: colors.background }, textColor: colors.text, fontSize: 12,
      panes: { separatorColor: colors.grid, enableResize: false }
    },
    grid: { vertLines: { visible: false }, horzLines: { color: colors.grid } },
    rightPriceScale: { borderVisible: false, scaleMargins: { top: 0.12, bottom: 0.08 }, entireTextOnly: true },
    timeScale: {
      // Between fixed edges the outermost dates move inwards, where they would be cut off.
      borderVisible: false, timeVisible: true, fixLeftEdge: true, fixRightEdge: true, tickMarkFormatter: formatTick
    },
    crosshair: { mode: library.CrosshairMode.Magnet },
    // A finger that moves up or down scrolls the app's page.
    handleScroll: { vertTouchDrag: false },
    localization: { timeFormatter: formatMoment }
  });
  var QUIET = { priceLineVisible: false, lastValueVisible: false, crosshairMarkerVisible: false };

  function priceFormat() {
    var last = bars.length > 0 ? bars[bars.length - 1].close : 1;
    var base = Math.pow(10, Math.max(2, 4 - Math.floor(Math.log10(last))));
    return { type: 'custom', formatter: formatPrice, minMove: 1 / base, base: base };
  }
  function toSeconds(bar) { return Math.floor(bar.time / 1000); }
  function toMain(bar) {
    var time = toSeconds(bar);
    if (options.chartType === 'line') return { time: time, value: bar.close };
    return { time: time, open: bar.open, high: bar.high, low: bar.low, close: bar.close };
  }
  function toVolume(bar) {
    return {
      time: toSeconds(bar), value: bar.volume,
      color: bar.close >= bar.open ? colors.volumeSuccessColor : colors.volumeErrorColor
    };
  }
  function averageAt(period, index) {
    var sum = 0;
    for (var at = index - period + 1; at <= index; at++) sum += bars[at].close;
    return { time: toSeconds(bars[index]), value: sum / period };
  }

  function drawLines() {
    drawnLines.forEach(function (line) { main.removePriceLine(line); });
    drawnLines = lines.map(function (line) {
      return main.createPriceLine({
        price: line.price, color: line.color, lineWidth: 1, lineStyle: library.LineStyle.Dotted, axisLabelVisible: false
      });
    });
  }
  // Their names stand in the margin, where no candle is, and give way to the price's tag and to each other.
  var LABEL_HEIGHT = 18;
  function placeNames(series) {
    var tag = series.priceToCoordinate(bars.length ? bars[bars.length - 1].close : 0);
    var places = lines.map(function (line) { return { line: line, at: series.priceToCoordinate(line.price) }; })
      .filter(function (one) { return one.at !== null; })
      .sort(function (one, other) { return one.at - other.at; });
    var limit = tag === null ? -LABEL_HEIGHT : tag;
    places.forEach(function (one) {
      if (tag !== null && one.at < tag) return;
      one.at = limit = Math.max(one.at, limit + LABEL_HEIGHT);
    });
    if (tag !== null) {
      limit = tag;
      places.filter(function (one) { return one.at < tag; }).reverse().forEach(function (one) {
        one.at = limit = Math.min(one.at, limit - LABEL_HEIGHT);
      });
    }
    return places;
  }
  var updateNames;
  function nameLines(series) {
    series.attachPrimitive({
      attached: function (chartOfNames) { updateNames = chartOfNames.requestUpdate; },
      priceAxisViews: function () {
        return placeNames(series).map(function (one) {
          var at = function () { return one.at; };
          return {
            coordinate: at, fixedCoordinate: at,
            text: function () { return one.line.label + ' ' + formatPrice(one.line.price); },
            textColor: function () { return one.line.color; },
            backColor: function () { return colors.background; },
            tickVisible: function () { return false; }
          };
        });
      }
    });
  }
  // A line near the candles is kept in sight; a far one would press them flat.
  function includeLines(getOwn) {
    var own = getOwn();
    var range = own && own.priceRange;
    if (!range) return own;
    var reach = (range.maxValue - range.minValue) * 0.8;
    var near = lines.map(function (line) { return line.price; }).filter(function (price) {
      return price > range.minValue - reach && price < range.maxValue + reach;
    });
    return {
      margins: own.margins,
      priceRange: {
        minValue: Math.min.apply(null, near.concat(range.minValue)),
        maxValue: Math.max.apply(null, near.concat(range.maxValue))
      }
    };
  }

  /** The bar in which a time lies, or -1. The last bar reaches as far as the one before it did. */
  function indexAt(time) {
    var last = bars.length - 1;
    if (last < 0 || time < bars[0].time) return -1;
    var width = last > 0 ? bars[last].time - bars[last - 1].time : 0;
    if (time > bars[last].time + width) return -1;
    var low = 0, high = last;
    while (low < high) {
      var middle = (low + high + 1) >> 1;
      if (bars[middle].time <= time) low = middle; else high = middle - 1;
    }
    return low;
  }
  // An entry stands below its bar, an exit above. Several of a kind in one bar are one mark.
  function drawMarks(pulsing) {
    var byPlace = {};
    marks.forEach(function (mark) {
      var index = indexAt(mark.time);
      if (index < 0) return;
      var isEntry = mark.intent === 'enter';
      var place = index + mark.intent;
      var size = mark.id === pulsing ? 2.5 : 1;
      if (byPlace[place]) { byPlace[place].size = Math.max(byPlace[place].size, size); return; }
      byPlace[place] = {
        time: toSeconds(bars[index]), size: size, position: isEntry ? 'belowBar' : 'aboveBar',
        shape: isEntry ? 'arrowUp' : 'arrowDown', color: isEntry ? colors.successColor : colors.errorColor
      };
    });
    var drawn = Object.keys(byPlace).map(function (place) { return byPlace[place]; })
      .sort(function (one, other) { return one.time - other.time; });
    // So many would cover the bars.
    if (drawn.length > 50) drawn.forEach(function (mark) { mark.size /= 2; });
    if (markLayer) markLayer.setMarkers(drawn);
    else if (drawn.length > 0) markLayer = library.createSeriesMarkers(main, drawn);
  }

  function paint() {
    main.applyOptions(options.chartType === 'line'
      ? { color: colors.lineColor, lineWidth: 2, priceLineColor: colors.currentPriceColor }
      : {
          upColor: colors.successColor, wickUpColor: colors.successColor, downColor: colors.errorColor,
          wickDownColor: colors.errorColor, borderVisible: false, priceLineColor: colors.currentPriceColor
        });
    volume.setData(bars.map(toVolume));
  }
  function build() {
    [main, volume].concat(averages).forEach(function (series) { if (series) chart.removeSeries(series); });
    main = chart.addSeries(options.chartType === 'line' ? library.LineSeries : library.CandlestickSeries, {
      priceFormat: priceFormat(), autoscaleInfoProvider: includeLines
    }, 0);
    drawnLines = [];
    nameLines(main);
    volume = chart.addSeries(library.HistogramSeries, {
      priceFormat: { type: 'custom', formatter: formatVolume, minMove: 1 }, priceLineVisible: false, lastValueVisible: false
    }, 1);
    var panes = chart.panes();
    panes[0].setStretchFactor(1 - config.subPaneHeightRatio);
    if (panes[1]) panes[1].setStretchFactor(config.subPaneHeightRatio);
    averages = options.movingAverages.map(function (period, index) {
      return chart.addSeries(library.LineSeries, Object.assign({
        color: PALETTE[index % PALETTE.length], lineWidth: 1, priceFormat: priceFormat()
      }, QUIET), 0);
    });
    main.setData(bars.map(toMain));
    averages.forEach(function (series, index) {
      var period = options.movingAverages[index];
      series.setData(bars.slice(period - 1).map(function (bar, at) { return averageAt(period, at + period - 1); }));
    });
    drawLines();
    markLayer = undefined;
    drawMarks();
    paint();
  }
  function announceRender() {
    if (hasRendered || bars.length === 0) return;
    hasRendered = true;
    requestAnimationFrame(function () {
      requestAnimationFrame(function () {
        send({ type: 'FIRST_RENDER', metrics: { bar_count: bars.length, page_load_ms: Date.now() - startedAt } });
      });
    });
  }

  var takers = {
    RESET: function () { bars = []; hasRendered = false; startedAt = Date.now(); build(); },
    SET_OHLCV_DATA: function (payload) {
      bars = payload.bars;
      build();
      var count = bars.length;
      chart.timeScale().setVisibleLogicalRange({ from: count - Math.min(count, payload.visibleCount || 60), to: count + 1 });
      announceRender();
    },
    REALTIME_UPDATE: function (payload) {
      var bar = payload.bar;
      var last = bars[bars.length - 1];
      if (!last || bar.time < last.time) return;
      if (bar.time === last.time) bars[bars.length - 1] = bar; else bars.push(bar);
      main.update(toMain(bar));
      volume.update(toVolume(bar));
      averages.forEach(function (series, index) {
        var period = options.movingAverages[index];
        if (bars.length >= period) series.update(averageAt(period, bars.length - 1));
      });
      if (marks.length > 0) drawMarks();
    },
    SET_THEME_COLORS: function (payload) {
      Object.assign(colors, payload);
      // It shows through between the parts of the chart.
      [document.documentElement, document.body, root].forEach(function (part) {
        part.style.background = colors.background;
      });
      chart.applyOptions({
        layout: {
          background: { color: colors.background }, textColor: colors.text, panes: { separatorColor: colors.grid }
        },
        grid: { horzLines: { color: colors.grid } }
      });
      paint();
      drawMarks();
    },
    SET_TIME_MARKERS: function (payload) { marks = payload.markers; drawMarks(); },
    FOCUS_TIME: function (payload) {
      var index = indexAt(payload.time);
      if (index < 0 || bars.length < 2) return;
      var width = (bars[bars.length - 1].time - bars[0].time) / (bars.length - 1);
      var half = Math.max(8, payload.spanMs / width / 2);
      chart.timeScale().setVisibleLogicalRange({ from: index - half, to: index + half });
    },
    PULSE_MARKER: function (payload) {
      [0, 350, 700, 1050].forEach(function (delay, step) {
        setTimeout(guard(function () { drawMarks(step % 2 === 0 ? payload.id : undefined); }), delay);
      });
    },
    SET_PRICE_LINES: function (payload) {
      lines = payload.lines;
      drawLines();
      // Widens the margin for a longer name, which drawing a line alone does not.
      updateNames();
    },
    SET_CHART_OPTIONS: function (payload) {
      options = payload;
      var range = chart.timeScale().getVisibleLogicalRange();
      build();
      if (range && bars.length > 0) chart.timeScale().setVisibleLogicalRange(range);
    }
  };
  window.addEventListener('message', guard(function (event) {
    var message = typeof event.data === 'string' ? JSON.parse(event.data) : undefined;
    if (message && takers.hasOwnProperty(message.type)) takers[message.type](message.payload);
  }));

  var isHeld = false;
  chart.subscribeCrosshairMove(function (point) {
    var bar = point.time === undefined ? undefined : bars.find(function (one) { return toSeconds(one) === point.time; });
    if (!bar && !isHeld) return;
    isHeld = Boolean(bar);
    send({ type: 'CROSSHAIR', bar: bar || null });
  });
  // The page may not leave its place: the app opens the links of the library's makers.
  document.addEventListener('click', function (event) {
    var link = event.target.closest && event.target.closest('a[href]');
    if (!link) return;
    event.preventDefault();
    send({ type: 'OPEN_LINK', url: link.href });
  }, true);

  guard(build)();
  send({ type: 'CHART_READY' });
}`;

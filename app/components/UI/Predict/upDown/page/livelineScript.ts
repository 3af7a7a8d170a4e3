/**
 * The script of the live chart's web page. It receives SET_SERIES and ADD_POINTS, and sends CHART_READY, HOVER, PERF
 * and ERROR.
 */
export const livelineScript = `function (config) {
  var library = window.LightweightCharts;
  var colors = config.colors;
  var main, frame, step = 1, from = 0;

  function send(type, payload) { window.ReactNativeWebView.postMessage(JSON.stringify({ type: type, payload: payload })); }
  function guard(work) {
    return function (input) {
      try { work(input); } catch (error) { send('ERROR', { message: String(error && error.message || error) }); }
    };
  }
  function formatTime(seconds, withSeconds) {
    var detail = { hour: 'numeric', minute: '2-digit' };
    if (withSeconds) detail.second = '2-digit';
    return new Intl.DateTimeFormat(config.locale, detail).format(new Date(seconds * 1000));
  }
  function formatPrice(price) {
    var size = Math.abs(price);
    var decimals = size >= 1000 ? 0 : size >= 1 ? 2 : 5;
    return new Intl.NumberFormat(config.locale, {
      minimumFractionDigits: decimals, maximumFractionDigits: decimals
    }).format(price);
  }

  var chart = library.createChart(document.getElementById('chart'), {
    autoSize: true,
    layout: { background: { color: colors.background }, textColor: colors.text, fontSize: 12 },
    grid: { vertLines: { visible: false }, horzLines: { color: colors.grid, style: library.LineStyle.SparseDotted } },
    rightPriceScale: { borderVisible: false, scaleMargins: { top: 0.12, bottom: 0.1 } },
    timeScale: {
      borderVisible: false, timeVisible: true, minBarSpacing: 0.01,
      tickMarkFormatter: function (time) { return formatTime(time); }
    },
    crosshair: { mode: library.CrosshairMode.Magnet, horzLine: { visible: false, labelVisible: false } },
    // A stretch is always seen whole; a finger that moves up or down scrolls the app's page.
    handleScroll: false, handleScale: false,
    localization: { timeFormatter: function (time) { return formatTime(time, true); } }
  });

  // The library gives each time the same room, whatever lies between two of them: all points stand on one even scale.
  function toPoint(one) {
    return { time: from + Math.max(0, Math.round((one.time - from) / step)) * step, value: one.value };
  }
  function toPoints(points) {
    var even = [];
    points.map(toPoint).forEach(function (point) {
      if (even.length && even[even.length - 1].time === point.time) even.pop();
      even.push(point);
    });
    return even;
  }
  function listTimes(to) {
    var times = [];
    for (var time = from; time <= to; time += step) times.push({ time: time });
    return times;
  }
  // The price to beat is always in sight, and a quiet minute does not look like a storm.
  function includeTarget(target) {
    return function (getOwn) {
      var own = getOwn();
      if (!own || !own.priceRange) return own;
      var least = Math.min(own.priceRange.minValue, target === undefined ? Infinity : target);
      var most = Math.max(own.priceRange.maxValue, target === undefined ? -Infinity : target);
      var missing = Math.max(0, most * 0.0004 - (most - least)) / 2;
      return { margins: own.margins, priceRange: { minValue: least - missing, maxValue: most + missing } };
    };
  }

  var takers = {
    SET_SERIES: function (payload) {
      var startedAt = Date.now();
      [main, frame].forEach(function (series) { if (series) chart.removeSeries(series); });
      from = payload.from;
      step = Math.max(1, Math.ceil((payload.to - from) / 300));
      var target = payload.target === null ? undefined : payload.target;
      var shared = {
        lineWidth: 2, priceLineVisible: false, lastPriceAnimation: config.isStill ? 0 : 1,
        priceFormat: { type: 'custom', formatter: formatPrice, minMove: 0.00001, base: 100000 },
        autoscaleInfoProvider: includeTarget(target)
      };
      main = target === undefined
        ? chart.addSeries(library.AreaSeries, Object.assign({
            lineColor: colors.line, topColor: colors.lineFill, bottomColor: colors.background
          }, shared))
        : chart.addSeries(library.BaselineSeries, Object.assign({
            // A price that has not moved counts as up.
            baseValue: { type: 'price', price: target * (1 - 1e-5) },
            topLineColor: colors.above, topFillColor1: colors.aboveFill, topFillColor2: colors.background,
            bottomLineColor: colors.below, bottomFillColor1: colors.background, bottomFillColor2: colors.belowFill
          }, shared));
      frame = chart.addSeries(library.LineSeries, { priceLineVisible: false, lastValueVisible: false });
      var times = listTimes(payload.to);
      frame.setData(times);
      main.setData(toPoints(payload.points));
      if (target !== undefined) {
        main.createPriceLine({
          price: target, color: colors.text, lineWidth: 1, lineStyle: library.LineStyle.Dotted,
          axisLabelColor: colors.background, axisLabelTextColor: colors.text
        });
      }
      // Also what is still to come.
      chart.timeScale().setVisibleLogicalRange({ from: 0, to: times.length - 1 });
      requestAnimationFrame(function () {
        send('PERF', { renderMs: Date.now() - startedAt, points: payload.points.length });
      });
    },
    ADD_POINTS: function (payload) {
      toPoints(payload.points).forEach(function (point) { main.update(point); });
    }
  };
  window.addEventListener('message', guard(function (event) {
    var message = typeof event.data === 'string' ? JSON.parse(event.data) : undefined;
    if (message && takers.hasOwnProperty(message.type)) takers[message.type](message.payload);
  }));

  var isHeld = false;
  chart.subscribeCrosshairMove(function (place) {
    var held = main && place.seriesData && place.seriesData.get(main);
    var isPoint = Boolean(held && held.value !== undefined);
    if (!isPoint && !isHeld) return;
    isHeld = isPoint;
    send('HOVER', isPoint ? { time: held.time, value: held.value } : null);
  });
  document.addEventListener('click', function (event) {
    if (event.target.closest && event.target.closest('a[href]')) event.preventDefault();
  }, true);
  send('CHART_READY');
}`;

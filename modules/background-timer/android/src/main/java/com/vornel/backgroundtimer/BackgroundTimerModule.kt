package com.vornel.backgroundtimer

import android.os.Handler
import android.os.Looper
import expo.modules.kotlin.Promise
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

class BackgroundTimerModule : Module() {
  private val handler = Handler(Looper.getMainLooper())

  override fun definition() = ModuleDefinition {
    Name("BackgroundTimer")

    AsyncFunction("wait") { milliseconds: Double, promise: Promise ->
      handler.postDelayed({ promise.resolve(null) }, milliseconds.toLong())
    }
  }
}

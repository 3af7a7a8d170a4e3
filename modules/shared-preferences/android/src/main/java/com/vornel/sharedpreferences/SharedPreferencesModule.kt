package com.vornel.sharedpreferences

import android.content.Context
import android.preference.PreferenceManager
import expo.modules.kotlin.exception.Exceptions
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

class SharedPreferencesModule : Module() {
  private val preferences
    get() = PreferenceManager.getDefaultSharedPreferences(context)

  private val context: Context
    get() = appContext.reactContext ?: throw Exceptions.ReactContextLost()

  override fun definition() = ModuleDefinition {
    Name("SharedPreferences")

    Function("write") { key: String, value: String ->
      preferences.edit().putString(key, value).apply()
    }

    // Others keep numbers and switches here; only texts were ever the app's.
    Function("readAll") {
      preferences.all.filterValues { it is String }
    }

    Function("remove") { key: String ->
      preferences.edit().remove(key).apply()
    }
  }
}

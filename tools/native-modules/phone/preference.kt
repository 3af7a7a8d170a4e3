package android.preference

import android.content.Context
import android.content.SharedPreferences

object PreferenceManager {
  fun getDefaultSharedPreferences(context: Context): SharedPreferences = TODO()
}

package android.content

import android.os.PersistableBundle

open class Context {
  fun getSystemService(name: String): Any = TODO()

  companion object {
    const val CLIPBOARD_SERVICE = "clipboard"
  }
}

class ClipDescription {
  var extras: PersistableBundle? = null

  companion object {
    const val EXTRA_IS_SENSITIVE = "android.content.extra.IS_SENSITIVE"
  }
}

class ClipData(val description: ClipDescription) {
  companion object {
    fun newPlainText(label: CharSequence?, text: CharSequence): ClipData = TODO()
  }
}

class ClipboardManager {
  fun setPrimaryClip(clip: ClipData) {}
}

interface SharedPreferences {
  val all: Map<String, *>
  fun edit(): Editor

  interface Editor {
    fun putString(key: String, value: String?): Editor
    fun remove(key: String): Editor
    fun apply()
  }
}

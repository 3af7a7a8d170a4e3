package android.content

open class Context

interface SharedPreferences {
  val all: Map<String, *>
  fun edit(): Editor

  interface Editor {
    fun putString(key: String, value: String?): Editor
    fun remove(key: String): Editor
    fun apply()
  }
}

package android.webkit

class WebStorage {
  fun deleteAllData() {}

  companion object {
    fun getInstance(): WebStorage = TODO()
  }
}

package android.os

class Looper {
  companion object {
    fun getMainLooper(): Looper = TODO()
  }
}

class Handler(looper: Looper) {
  fun postDelayed(work: Runnable, milliseconds: Long): Boolean = TODO()
}

object SystemClock {
  fun elapsedRealtime(): Long = TODO()
}

class Bundle

class PersistableBundle {
  fun putBoolean(key: String, value: Boolean) {}
}

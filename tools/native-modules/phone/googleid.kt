package com.google.android.libraries.identity.googleid

import android.os.Bundle
import androidx.credentials.CredentialOption

class GetGoogleIdOption : CredentialOption() {
  class Builder {
    fun setServerClientId(clientId: String): Builder = this
    fun setNonce(nonce: String?): Builder = this
    fun setFilterByAuthorizedAccounts(isFiltered: Boolean): Builder = this
    fun build(): GetGoogleIdOption = TODO()
  }
}

class GoogleIdTokenCredential(val idToken: String) {
  companion object {
    fun createFrom(data: Bundle): GoogleIdTokenCredential = TODO()
  }
}

package com.vornel.googleaccounts

import androidx.credentials.ClearCredentialStateRequest
import androidx.credentials.CredentialManager
import androidx.credentials.GetCredentialRequest
import androidx.credentials.exceptions.GetCredentialCancellationException
import com.google.android.libraries.identity.googleid.GetGoogleIdOption
import com.google.android.libraries.identity.googleid.GoogleIdTokenCredential
import expo.modules.kotlin.exception.Exceptions
import expo.modules.kotlin.functions.Coroutine
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

class GoogleAccountsModule : Module() {
  private val credentialManager: CredentialManager
    get() = CredentialManager.create(appContext.reactContext ?: throw Exceptions.ReactContextLost())

  override fun definition() = ModuleDefinition {
    Name("GoogleAccounts")

    // Nothing when the owner has closed the sheet. A phone that cannot show one throws.
    AsyncFunction("choose") Coroutine { clientId: String, nonce: String ->
      choose(clientId, nonce)
    }

    AsyncFunction("forget") Coroutine { ->
      credentialManager.clearCredentialState(ClearCredentialStateRequest())
    }
  }

  private suspend fun choose(clientId: String, nonce: String): String? {
    val accounts = GetGoogleIdOption.Builder()
      .setServerClientId(clientId)
      .setNonce(nonce)
      // Also those that have never been used here.
      .setFilterByAuthorizedAccounts(false)
      .build()
    val request = GetCredentialRequest.Builder().addCredentialOption(accounts).build()
    return try {
      val answer = credentialManager.getCredential(appContext.throwingActivity, request)
      GoogleIdTokenCredential.createFrom(answer.credential.data).idToken
    } catch (cancellation: GetCredentialCancellationException) {
      null
    }
  }
}

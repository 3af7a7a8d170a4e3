package androidx.credentials

import android.content.Context
import android.os.Bundle

abstract class CredentialOption

class Credential(val data: Bundle)

class ClearCredentialStateRequest

class GetCredentialResponse(val credential: Credential)

class GetCredentialRequest {
  class Builder {
    fun addCredentialOption(option: CredentialOption): Builder = this
    fun build(): GetCredentialRequest = TODO()
  }
}

interface CredentialManager {
  suspend fun getCredential(context: Context, request: GetCredentialRequest): GetCredentialResponse
  suspend fun clearCredentialState(request: ClearCredentialStateRequest)

  companion object {
    fun create(context: Context): CredentialManager = TODO()
  }
}

package androidx.credentials.exceptions

class GetCredentialCancellationException : Exception()

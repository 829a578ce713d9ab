/** Another refresh token was stored while one was being used. */
export class RefreshTokenReplacedError extends Error {
  override readonly name = "RefreshTokenReplacedError";
}

export class RefreshTokenUnavailableError extends Error {
  override readonly name = "RefreshTokenUnavailableError";
}

/** The identity server has answered something else than tokens. */
export class InvalidTokenSetError extends Error {
  override readonly name = "InvalidTokenSetError";
}

export class TokenRefreshTimeoutError extends Error {
  override readonly name = "TokenRefreshTimeoutError";
}

export class NetworkUnavailableError extends Error {
  override readonly name = "NetworkUnavailableError";
}

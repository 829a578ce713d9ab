import { createHash } from "node:crypto";
import { decodeJwt } from "#core/utilities/parsers/jwt.ts";

const hash = (token: string) => createHash("sha256").update(token).digest("hex");

const usualLifetime = 5 * 60_000;

/** When a token expires, in milliseconds since the epoch. */
export const getExpiry = (token: string): number => {
  const { exp } = decodeJwt<{ exp?: unknown }>(token);

  return typeof exp === "number" ? exp * 1_000 : Date.now() + usualLifetime;
};

/**
 * The tokens that we have given out ourselves. Other programs and users of this machine reach the share proxy as well,
 * and could write a token that leads to a server of their own.
 */
export const createAcceptedTokens = () => {
  const expiries = new Map<string, number>();

  return {
    accept: (token: string): void => {
      for (const [known, expiry] of expiries) {
        if (expiry <= Date.now()) {
          expiries.delete(known);
        }
      }

      expiries.set(hash(token), getExpiry(token));
    },
    has: (token: string): boolean => (expiries.get(hash(token)) ?? 0) > Date.now(),
    /** Has clients ask for a new one. */
    withdraw: (token: string): void => {
      expiries.delete(hash(token));
    },
    clear: (): void => expiries.clear(),
  };
};

export type AcceptedTokens = ReturnType<typeof createAcceptedTokens>;

export type ClusterTokenClaims = {
  /** The address of the relay. */
  readonly aud: string;
  readonly clusterId: string;
};

/** The claims of a token. Nothing for one that leads nowhere. */
export const readClusterToken = (token: string): ClusterTokenClaims | undefined => {
  try {
    const { aud, clusterId } = decodeJwt(token);

    return typeof aud === "string" && aud ? { aud, clusterId: String(clusterId) } : undefined;
  } catch {
    return undefined;
  }
};

/*
 * Derives a password for each cluster id from one random secret, and checks a request's Basic
 * login by deriving the same password again. No password is stored here, so whoever writes a login
 * and whoever checks it have to share one secret.
 */
import { createHmac, randomBytes, timingSafeEqual } from "node:crypto";
import type { Http2ServerRequest } from "node:http2";
import { getInjectable, make } from "#core/container/injectable.ts";
import { proxyUserInjectionToken } from "./contracts.ts";

/** New ones at every start. */
export const proxyUserInjectable = getInjectable({
  id: "proxy-user",
  injectionToken: proxyUserInjectionToken,
  causesSideEffects: true,
  instantiate: () => {
    const secret = randomBytes(32);

    return (clusterId) => ({
      username: "ostrel",
      password: createHmac("sha256", secret).update(clusterId).digest("base64url"),
    });
  },
});

/** Whether a program asks by our kubeconfig of the cluster. */
export const isFromProgramInjectable = make("is-from-program", (di) => {
  const getUser = di.inject(proxyUserInjectionToken);

  return ({ headers }: Http2ServerRequest, clusterId: string) => {
    const { username, password } = getUser(clusterId);
    const login = `Basic ${Buffer.from(`${username}:${password}`).toString("base64")}`;
    // `timingSafeEqual` throws on unequal lengths, so the length is compared first. A missing
    // header gives an empty buffer and fails there.
    const given = Buffer.from(headers.authorization ?? "");

    return (
      // Only browsers tell it.
      headers.origin === undefined &&
      given.length === login.length &&
      timingSafeEqual(given, Buffer.from(login))
    );
  };
});

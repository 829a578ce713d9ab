import { randomBytes, timingSafeEqual } from "node:crypto";
import type { Http2ServerRequest } from "node:http2";
import { getInjectable, make } from "#core/container/injectable.ts";
import { proxyUserInjectionToken } from "./contracts.ts";

/** A new one at every start. */
export const proxyUserInjectable = getInjectable({
  id: "proxy-user",
  injectionToken: proxyUserInjectionToken,
  causesSideEffects: true,
  instantiate: () => ({ username: "ostrel", password: randomBytes(32).toString("base64url") }),
});

/** Whether a program asks by a kubeconfig of ours. */
export const isFromProgramInjectable = make("is-from-program", (di) => {
  const { username, password } = di.inject(proxyUserInjectionToken);
  const login = `Basic ${Buffer.from(`${username}:${password}`).toString("base64")}`;

  return ({ headers }: Http2ServerRequest) => {
    const given = Buffer.from(headers.authorization ?? "");

    return (
      // Only browsers tell it.
      headers.origin === undefined &&
      given.length === login.length &&
      timingSafeEqual(given, Buffer.from(login))
    );
  };
});

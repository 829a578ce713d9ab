/*
 * Runs an HTTP server that answers sign-in, account and one-time password itself and hands all
 * other requests to the registry behind it. A sign-in starts with a POST, is completed by a visit
 * to the login address, and is polled for at the done address, which then hands out a token made
 * by the registry. A publish that the registry accepts is announced to it, so that searches find
 * the package. The flags in `state` are read anew with each request, so a test can change them
 * while the gate runs.
 */
import { once } from "node:events";
import { createServer, request as sendRequest } from "node:http";
import type { AddressInfo } from "node:net";
import { buffer } from "node:stream/consumers";
import type { startRegistry } from "./start-registry.ts";

/**
 * Stands before a registry and asks of publishers what npm's own does, which that registry doesn't know: a sign-in by
 * browser, an account with two-factor authentication, and a one-time password.
 */
export const startPublishingGate = async (
  registry: Awaited<ReturnType<typeof startRegistry>>,
  oneTimePassword: string,
) => {
  const state = { isSignedIn: false, hasTwoFactorAuthentication: true };

  // Goes straight to the registry: through the gate, this PUT would be turned away for want of a
  // one-time password.
  const createToken = async () => {
    const user = { name: "anna", password: "secret", email: "anna@makers.test" };
    const response = await fetch(`${registry.address}/-/user/org.couchdb.user:anna`, {
      method: "PUT",
      headers: { "content-type": "application/json" },
      body: JSON.stringify(user),
    });

    return ((await response.json()) as { readonly token: string }).token;
  };

  const gate = createServer(async (request, response) => {
    const { url = "", method, headers } = request;
    const answer = (status: number, body: object, more = {}) =>
      response
        .writeHead(status, { "content-type": "application/json", ...more })
        .end(JSON.stringify(body));

    if (method === "POST" && url === "/-/v1/login") {
      answer(200, { loginUrl: `${address}/login/1`, doneUrl: `${address}/-/v1/done/1` });
    } else if (url === "/login/1") {
      // The visit alone signs in, and it lasts: later sign-ins are done at once unless a test
      // resets the flag.
      state.isSignedIn = true;
      answer(200, {});
    } else if (url === "/-/v1/done/1") {
      if (state.isSignedIn) {
        answer(200, { token: await createToken() });
      } else {
        // Not done yet: the client is to ask again after a second.
        answer(202, {}, { "retry-after": "1" });
      }
    } else if (url === "/-/npm/v1/user") {
      const tfa = { pending: false, mode: "auth-and-writes" };
      answer(200, { name: "anna", tfa: state.hasTwoFactorAuthentication && tfa });
    } else if (method === "PUT" && headers["npm-otp"] !== oneTimePassword) {
      // Discards the unread body, which could otherwise hold up the connection.
      request.resume();
      answer(401, { error: "You must provide a one-time pass." }, { "www-authenticate": "OTP" });
    } else {
      // Read as a whole because it is needed twice, to pass on and to announce from.
      const body = await buffer(request);
      const passedOn = sendRequest(
        `${registry.address}${url}`,
        { method, headers: { ...headers, host: new URL(address).host } },
        async (passed) => {
          response.writeHead(passed.statusCode ?? 500, passed.headers);
          passed.pipe(response);

          if (method === "PUT" && passed.statusCode === 201) {
            const { versions } = JSON.parse(body.toString());
            // A publish carries the one version it adds, so the first is the one.
            const [manifest] = Object.values<object>(versions);
            registry.announce({
              ...manifest,
              publisher: "anna",
              downloads: 1,
              manifest,
              files: {},
            } as never);
          }
        },
      );
      // Without an answer from the registry the client sees a broken connection instead of waiting
      // for ever.
      passedOn.on("error", () => response.destroy());
      passedOn.end(body);
    }
  });
  await once(gate.listen(0, "127.0.0.1"), "listening");
  const address = `http://127.0.0.1:${(gate.address() as AddressInfo).port}`;

  return {
    state,
    environment: { ...registry.environment, OSTREL_NPM_REGISTRY: address },
    stop: async () => {
      // `close` waits for open connections, and clients may keep theirs alive.
      gate.closeAllConnections();
      await new Promise((resolve) => gate.close(resolve));
    },
  };
};

import { implement } from "#core/shared-functions/contracts.ts";
import { legacyFetchInjectable } from "../contracts.ts";
import { requestInMainInjectable } from "../request-in-main.ts";

export const legacyFetchInMainInjectable = implement(
  legacyFetchInjectable,
  () => (address, init) =>
    // A streamed body needs it said that the answer comes after it.
    fetch(address, { duplex: "half", ...init } as RequestInit),
);

export const requestForWindowInjectable = implement(requestInMainInjectable, (di) => {
  const request = di.inject(legacyFetchInjectable);

  return async function* ({ address, ...init }, signal) {
    const response = await request(address, { ...init, signal } as RequestInit);
    const { status, statusText, headers } = response;

    yield { status, statusText, headers: Object.fromEntries(headers) };
    yield* response.body ?? [];
  };
});

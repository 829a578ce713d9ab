import { provide } from "#core/container/injectable.ts";
import { createNodeFetchHeadersInjectionToken } from "./contracts.ts";

export const createNodeFetchHeadersInjectable = provide(
  createNodeFetchHeadersInjectionToken,
  () =>
    (...sources) => {
      const headers = new Headers();

      for (const source of sources) {
        for (const [name, value] of new Headers(source)) {
          headers.set(name, value);
        }
      }

      return headers;
    },
);

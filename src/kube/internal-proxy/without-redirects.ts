type FetchPath = (path: string, init?: RequestInit) => Promise<Response>;

/**
 * Fetches from a cluster, and follows no answer to another address. Any program in a cluster can answer, and
 * would send us there as the user.
 */
export const withoutRedirects =
  (fetchPath: FetchPath): FetchPath =>
  async (path, init) => {
    const response = await fetchPath(path, { ...init, redirect: "manual" });
    const isRedirect = response.status >= 300 && response.headers.has("location");

    // Browsers tell no more of a redirect than that it is one.
    if (isRedirect || response.type === "opaqueredirect") {
      await response.body?.cancel();
      throw new Error("The answer leads to another address, which Ostrel does not follow");
    }

    return response;
  };

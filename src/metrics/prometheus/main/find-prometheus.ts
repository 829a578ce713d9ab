/*
 * Decides which service of a cluster is asked as its Prometheus, and turns that choice into a
 * proxy path and a provider. A preference of the user comes first: its settings are taken as they
 * are, or only its provider looks. Without one, all providers look and the oldest match decides.
 * What a search found is kept per cluster until the preference changes or somebody calls forget.
 */
import { sortBy } from "es-toolkit";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { withConcurrencyLimit } from "#core/utilities/promises/concurrency.ts";
import { asNonReactive } from "#core/utilities/reactive/reactive.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import {
  clusterPrometheusPreferencesInjectionToken,
  type PrometheusPreferences,
  type PrometheusSettings,
} from "#kube/clusters/preferences/contracts.ts";
import { useHttpsForRequestsPrometheusSettingInjectionToken } from "../contracts.ts";
import {
  type Cancellable,
  getPrometheusHandlerDetailsInjectionToken,
  type PrometheusProvider,
  prometheusProviderInjectionToken,
} from "./contracts.ts";

/**
 * The kind leads from a service back to the provider that writes queries for it.
 */
type PrometheusService = PrometheusSettings & { readonly kind: string };

type Found = Promise<Result<PrometheusService>>;

/** Tells which service of the cluster is its Prometheus, and remembers what it had to look for. */
export const prometheusServiceInjectable = getInjectable({
  id: "prometheus-service",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const preferences = di.inject(clusterPrometheusPreferencesInjectionToken, clusterId);
    let latestPreference: PrometheusPreferences | undefined;
    // Holds only what a search found. Settings of the user are never put here, as they are at hand
    // anyway.
    let known: PrometheusService | undefined;

    const getProviders = () => di.injectMany(prometheusProviderInjectionToken, clusterId);

    const getProvider = (kind: string): Result<PrometheusProvider> => {
      const provider = getProviders().find((each) => each.kind === kind);

      return provider
        ? result.ok(provider)
        : result.error(new Error(`There is no Prometheus provider of the kind "${kind}"`));
    };

    const ask = async (provider: PrometheusProvider, options: Cancellable) =>
      result.map(await provider.getPrometheusService(options), (service) => ({
        ...service,
        kind: provider.kind,
      }));

    const findAny = async (options: Cancellable): Found => {
      const { values, errors } = result.split(
        await Promise.all(getProviders().map((provider) => ask(provider, options))),
      );

      // Whoever may write in some namespace can let a new service look like any of them.
      const [oldest] = sortBy(values, ["since"]);
      // The oldest match only settles the namespace; within it the order of the providers decides.
      // If the operator matches in "b" and both helm and custom match in "a", with custom the
      // oldest of all, the helm one is taken. Without any match, oldest is undefined and the
      // errors of all providers become the cause.
      const found = values.find(({ namespace }) => namespace === oldest?.namespace);

      return found
        ? result.ok(found)
        : result.error(new Error("No Prometheus service found", { cause: errors }));
    };

    const find = async (options: Cancellable): Found => {
      const preference = asNonReactive(preferences);

      // Compared by identity, so a new object with equal content also starts a new search.
      if (preference !== latestPreference) {
        latestPreference = preference;
        known = undefined;
      }

      if (known) {
        return result.ok(known);
      }

      // Stays undefined without a preference, which later means asking all providers.
      const provider = preference && getProvider(preference.kind);

      if (provider && !provider.isOk) {
        return provider;
      }

      // Settings count only for a configurable provider, and skip the search. Without them, that
      // one provider looks for its service.
      if (provider?.value.isConfigurable && preference?.settings) {
        return result.ok({ kind: preference.kind, ...preference.settings });
      }

      const found = await (provider ? ask(provider.value, options) : findAny(options));

      // A failure is not kept, so the next call searches again.
      if (found.isOk) {
        known = found.value;
      }

      return found;
    };

    return {
      getProvider,
      find,
      /** For when it no longer answers. */
      forget: () => {
        known = undefined;
      },
    };
  },
});

/**
 * Gives "monitoring/services/prometheus:9090", or "monitoring/services/https:prometheus:9090" with
 * HTTPS: the form in which the API server's proxy takes scheme, name and port.
 */
const toPath = ({ namespace, service, port }: PrometheusService, usesHttps: boolean) =>
  `${namespace}/services/${usesHttps ? "https:" : ""}${service}:${port}`;

export const getPrometheusHandlerDetailsInjectable = getInjectable({
  id: "get-prometheus-handler-details",
  injectionToken: getPrometheusHandlerDetailsInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const { find, getProvider } = di.inject(prometheusServiceInjectable, clusterId);
    const usesHttps = di.inject(useHttpsForRequestsPrometheusSettingInjectionToken, clusterId);

    // One at a time: a second caller waits, and then finds what the first one remembered instead
    // of searching as well.
    return withConcurrencyLimit(1)(async (options: Cancellable) => {
      const [found, https] = await Promise.all([find(options), usesHttps]);

      // The service may come from settings or from a search; either way its kind picks the
      // provider.
      return found.isOk
        ? result.map(getProvider(found.value.kind), (provider) => ({
            prometheusPath: toPath(found.value, asNonReactive(https)),
            provider,
          }))
        : found;
    });
  },
});

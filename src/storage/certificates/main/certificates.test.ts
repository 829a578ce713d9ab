/*
 * Checks how certificates are read, how the lists of authorities are joined and when a certificate
 * counts as expired. Each test gets a fresh main container with the real reading code, and
 * overrides only the logging or the system's authorities where it needs to.
 */
import { generate } from "selfsigned";
import { beforeEach, expect, it, vi } from "vitest";
import { createContainer } from "#core/container/container.ts";
import type { Container } from "#core/container/di.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { getOverrideOf } from "#testing/overrides.ts";
import {
  bundledCertificatesInjectionToken,
  CertificateDataError,
  getCAsInjectionToken,
  isCertificateExpiredInjectionToken,
  requestSystemCAsInjectionToken,
} from "../contracts.ts";
import { certificatesMainFeature } from "./feature.ts";
import { getCertificateDataInjectable } from "./read-certificates.ts";

let di: Container;

beforeEach(() => {
  di = createContainer("main");
  di.permitSideEffects();
  registerFeature(di, certificatesMainFeature);
});

it("trusts the system's authorities and its own, or leaves all to the platform", async () => {
  const [bundled = ""] = di.inject(bundledCertificatesInjectionToken);
  const requestSystemCAs = getOverrideOf(di, requestSystemCAsInjectionToken);
  const getCAs = di.inject(getCAsInjectionToken);

  // Each answer holds for one call only, so every expectation sets its own list. The bundled
  // authority has to come last.
  requestSystemCAs.mockResolvedValueOnce(["a", "b"]);
  expect(await getCAs()).toEqual(["a", "b", bundled]);

  // An empty system list must give undefined, not a list with the bundled authority alone.
  requestSystemCAs.mockResolvedValueOnce([]);
  expect(await getCAs()).toBeUndefined();

  expect(di.inject(getCertificateDataInjectable)(bundled)).toMatchObject({
    value: {
      subject: "OU=GlobalSign Root CA - R3\nO=GlobalSign\nCN=GlobalSign",
      validFrom: "Mar 18 10:00:00 2009 GMT",
      validTo: "Mar 18 10:00:00 2029 GMT",
    },
  });
});

it("tells why a certificate can't be read", () => {
  const logError = getOverrideOf(di, logErrorInjectionToken);
  const getCertificateData = di.inject(getCertificateDataInjectable);
  // Lacks the end marker at first. With it added below, the text passes the check for markers and
  // fails in the parser instead.
  const begin = "-----BEGIN CERTIFICATE-----\nAAAA";

  expect(getCertificateData(begin)).toEqual({
    isOk: false,
    error: CertificateDataError.invalidPemFormat,
  });
  // A missing marker is answered before anything is parsed, so there is no parser error to log.
  expect(logError).not.toHaveBeenCalled();

  expect(getCertificateData(`${begin}\n-----END CERTIFICATE-----`)).toEqual({
    isOk: false,
    error: CertificateDataError.invalidCertificateData,
  });
  expect(logError.mock.calls).toEqual([
    [expect.stringMatching(/^\[CERTIFICATES\]: Error while parsing certificate data\. ./)],
  ]);
});

it("knows when a certificate has expired", async () => {
  const isExpired = di.inject(isCertificateExpiredInjectionToken);
  const second = 1_000;
  const { cert } = await generate([], {
    notBeforeDate: new Date(Date.now() - 60 * second),
    notAfterDate: new Date(Date.now() + 60 * second),
  });

  // The line breaks around the text must not matter.
  expect(await isExpired(`\n${cert}\n`)).toBe(false);
  // Two seconds past the end of validity. Only `Date` is faked, so real timers and promises go on
  // working.
  vi.useFakeTimers({ now: Date.now() + 62 * second, toFake: ["Date"] });
  expect(await isExpired(cert)).toBe(true);
  // Without this the shifted clock would stay in place for whatever runs next in this file.
  vi.useRealTimers();

  expect(await isExpired("nonsense")).toBe(false);
  expect(await isExpired(undefined)).toBe(false);
});

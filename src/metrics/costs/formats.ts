import type { CostWindow } from "./contracts.ts";

/** Hours of small nodes cost less than a dollar, and some namespaces hardly anything. */
export const formatMoney = (amount: number, currency = "USD"): string => {
  const isTiny = amount > 0 && amount < 0.001;
  const text = new Intl.NumberFormat("en-US", {
    style: "currency",
    currency,
    maximumFractionDigits: amount < 1 ? 3 : 2,
  }).format(isTiny ? 0.001 : amount);

  return isTiny ? `<${text}` : text;
};

export const formatEfficiency = (efficiency: number | undefined): string =>
  efficiency === undefined ? "no requests" : `${Math.round(efficiency * 100)}%`;

export const windowDescriptions: Readonly<Record<CostWindow, string>> = {
  "24h": "24 hours",
  "7d": "7 days",
  "30d": "30 days",
};

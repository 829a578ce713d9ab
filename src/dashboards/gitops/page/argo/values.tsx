import type { ReactNode } from "react";
import { StatusText } from "#resources/lists/page/status-text.tsx";

export const argoApiVersion = "argoproj.io/v1alpha1";

/** A state in its colour, or nothing where it is not known. */
export const toStatus = (status: string | undefined): ReactNode =>
  status && <StatusText status={status} />;

/*
 * Declares the fonts that come with the application, each as an injectable on the same token, from
 * which the loader gathers them. The imports give the place of each font file, which is turned
 * into a full address when the font is injected.
 */
import anonymousPro from "@expo-google-fonts/anonymous-pro/400Regular/AnonymousPro_400Regular.ttf";
import firaCode from "@expo-google-fonts/fira-code/400Regular/FiraCode_400Regular.ttf";
import ibmPlexMono from "@expo-google-fonts/ibm-plex-mono/400Regular/IBMPlexMono_400Regular.ttf";
import jetBrainsMono from "@expo-google-fonts/jetbrains-mono/400Regular/JetBrainsMono_400Regular.ttf";
import redHatMono from "@expo-google-fonts/red-hat-mono/400Regular/RedHatMono_400Regular.ttf";
import robotoMono from "@expo-google-fonts/roboto-mono/400Regular/RobotoMono_400Regular.ttf";
import sourceCodePro from "@expo-google-fonts/source-code-pro/400Regular/SourceCodePro_400Regular.ttf";
import spaceMono from "@expo-google-fonts/space-mono/400Regular/SpaceMono_400Regular.ttf";
import { getInjectable } from "#core/container/injectable.ts";
import { terminalFontInjectionToken } from "../contracts.ts";

/**
 * The name serves both as the font family and as the value compared with the user's preference, so
 * changing it makes stored preferences miss their font. A relative file such as ./a.ttf beside
 * build/page.js becomes the full address of build/a.ttf; a data URL is absolute already and
 * ignores the base.
 */
const getFont = (id: string, name: string, file: string) =>
  getInjectable({
    id: `${id}-terminal-font`,
    injectionToken: terminalFontInjectionToken,
    // The file lies beside the script, and not beside each page.
    instantiate: () => ({ name, url: new URL(file, import.meta.url).href }),
  });

export const anonymousProFont = getFont("anonymous-pro", "Anonymous Pro", anonymousPro);
export const firaCodeFont = getFont("fira-code", "Fira Code", firaCode);
export const ibmPlexMonoFont = getFont("ibm-plex-mono", "IBM Plex Mono", ibmPlexMono);
export const jetBrainsMonoFont = getFont("jetbrains-mono", "JetBrains Mono", jetBrainsMono);
export const redHatMonoFont = getFont("red-hat-mono", "Red Hat Mono", redHatMono);
// Preferences of users hold it without a blank.
export const robotoMonoFont = getFont("roboto-mono", "RobotoMono", robotoMono);
export const sourceCodeProFont = getFont("source-code-pro", "Source Code Pro", sourceCodePro);
export const spaceMonoFont = getFont("space-mono", "Space Mono", spaceMono);

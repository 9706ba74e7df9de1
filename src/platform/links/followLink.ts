import { openURL } from 'expo-linking';

/** Opens a link of a web page with the app that the system has for it. */
export const followLink = (link: string): Promise<unknown> => openURL(link);

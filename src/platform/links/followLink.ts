import { openURL } from 'expo-linking';

/** Opens a web page's link as the system would, with whatever app it is for. */
export const followLink = (link: string): Promise<unknown> => openURL(link);

// Sets up the globals that WalletConnect needs on phones: network state, app id and links
import '@walletconnect/react-native-compat';

// The library finds the network's state, the app's id and links in globals that this sets up
import '@walletconnect/react-native-compat';

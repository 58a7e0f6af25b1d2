import { registerRootComponent } from 'expo';
import { App } from './src/app/App';
import { HOST_KEEP_ALIVE_TASK, hostKeepAliveTask } from './src/app/hostKeepAlive';
import { clearLeftovers } from './src/app/leftovers';
import { registerBackgroundTask } from './src/platform/device/backgroundTask';

registerBackgroundTask(HOST_KEEP_ALIVE_TASK, hostKeepAliveTask);
registerRootComponent(App);
clearLeftovers();

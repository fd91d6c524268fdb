package cn.ostrelle.app;

import com.getcapacitor.JSObject;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;
import com.getcapacitor.plugin.CapacitorHttp;
import java.util.Iterator;
import org.json.JSONArray;
import org.json.JSONException;
import org.json.JSONObject;

/**
 * Capacitor's way to the server, which reads the answers to POSTs before the app does. Whole numbers of 16 digits and
 * more are ids. They go on as texts, as the web view would round them.
 */
@CapacitorPlugin(name = "CapacitorHttp")
public class HttpWithLongIds extends CapacitorHttp {

    @Override
    @PluginMethod
    public void request(PluginCall call) {
        super.request(
            new PluginCall(null, call.getPluginId(), call.getCallbackId(), call.getMethodName(), call.getData()) {
                @Override
                public void resolve(JSObject answer) {
                    try {
                        withLongIds(answer);
                    } catch (JSONException exception) {
                        call.reject(exception.getMessage(), exception);
                        return;
                    }
                    call.resolve(answer);
                }

                @Override
                public void reject(String message, String code, Exception exception, JSObject data) {
                    call.reject(message, code, exception, data);
                }
            }
        );
    }

    static Object withLongIds(Object value) throws JSONException {
        if (value instanceof Long && Math.abs((Long) value) >= 1_000_000_000_000_000L) return value.toString();
        if (value instanceof JSONObject) {
            JSONObject fields = (JSONObject) value;
            for (Iterator<String> names = fields.keys(); names.hasNext(); ) {
                String name = names.next();
                fields.put(name, withLongIds(fields.get(name)));
            }
        } else if (value instanceof JSONArray) {
            JSONArray list = (JSONArray) value;
            for (int index = 0; index < list.length(); index++) list.put(index, withLongIds(list.get(index)));
        }
        return value;
    }
}

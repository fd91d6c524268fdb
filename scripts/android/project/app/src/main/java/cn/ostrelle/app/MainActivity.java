package cn.ostrelle.app;

import android.content.Context;
import android.content.res.Configuration;
import android.os.Bundle;
import androidx.activity.EdgeToEdge;
import com.getcapacitor.BridgeActivity;
import java.util.Locale;

public class MainActivity extends BridgeActivity {

    /**
     * The system's own words inside the app, such as the menu over selected text, are Chinese on any phone. The app
     * has a text size of its own, which the system's would magnify once more.
     */
    @Override
    protected void attachBaseContext(Context base) {
        Locale.setDefault(Locale.SIMPLIFIED_CHINESE);
        Configuration own = new Configuration(base.getResources().getConfiguration());
        own.setLocale(Locale.SIMPLIFIED_CHINESE);
        own.fontScale = 1;
        super.attachBaseContext(base.createConfigurationContext(own));
    }

    @Override
    protected void onCreate(Bundle savedInstanceState) {
        registerPlugin(PhotoAlbum.class);
        registerPlugin(HttpWithLongIds.class);
        EdgeToEdge.enable(this);
        super.onCreate(savedInstanceState);
    }

    @Override
    protected void load() {
        super.load();
        bridge.getWebView().getSettings().setTextZoom(100);
    }
}
